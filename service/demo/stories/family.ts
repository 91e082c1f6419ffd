/*
 * Scripts the conversations around the patient's family: the daughter's doctor, a group of
 * doctors, a consultation paid today and the family doctor. `tell` later runs the lines in order
 * and works out sender and time. In the group, `by` names the writing doctor by a code that must
 * exist in the directory, or `tell` fails; lines without a code come from the conversation's
 * associated doctor. Most lines only return fields, but the one that settles a payment also
 * changes the conversation itself.
 */
import { filesOf } from '../../messages/cards/documents';
import { rash } from '../../messages/findings/rash';
import { by, type Day, iSend, me, sends, they } from './story';

/** Conversation with the daughter's doctor. */
export const child: Day[] = [
  {
    ago: 24,
    lines: [
      me(
        'Sofie sneezes all morning and coughs at night. She has no fever.',
        'Sofie niest den ganzen Morgen und hustet nachts. Fieber hat sie nicht.',
        'Софи киха цяла сутрин и кашля нощем. Няма температура.',
      ),
      sends('diagnosis', { rated: true, rating: 5, ratingText: '' }),
    ],
  },
  {
    ago: 6,
    lines: [
      me('When is the next vaccination due?', 'Wann ist die nächste Impfung fällig?', 'Кога е следващата ваксина?'),
      they(
        'In March. I will send a reminder.',
        'Im März. Ich schicke eine Erinnerung.',
        'През март. Ще изпратя напомняне.',
      ),
    ],
  },
];

/** Group chat with three doctors who look after the family. */
export const careTeam: Day[] = [
  {
    ago: 9,
    lines: [
      by(
        'WEBER',
        they(
          'Hello everybody. Mrs Jensen’s blood pressure is well controlled now.',
          'Hallo zusammen. Der Blutdruck von Frau Jensen ist jetzt gut eingestellt.',
          'Здравейте на всички. Кръвното на г-жа Йенсен вече е добре регулирано.',
        ),
      ),
      by(
        'PETROV',
        they(
          'Good to hear. I will see her mother tomorrow.',
          'Das freut mich. Morgen sehe ich ihre Mutter.',
          'Радвам се. Утре ще прегледам майка ѝ.',
        ),
      ),
      sends('groupCall', { callConnected: true }),
      sends('callEnd'),
    ],
  },
  {
    ago: 4,
    lines: [
      me(
        'Thank you all for looking after us together.',
        'Danke, dass Sie sich gemeinsam um uns kümmern.',
        'Благодаря, че се грижите заедно за нас.',
      ),
      they(
        'With pleasure. We will go through the new results in the next days.',
        'Gern. In den nächsten Tagen gehen wir die neuen Befunde durch.',
        'С удоволствие. Тези дни ще прегледаме новите резултати.',
      ),
    ],
  },
];

/** Consultation that was paid today, so that the patient can write. */
export const nextConsultation: Day[] = [
  {
    ago: 0,
    hour: 7,
    lines: [
      sends('consultationPaid'),
      they(
        'Good morning. How can I help you?',
        'Guten Morgen. Wie kann ich helfen?',
        'Добро утро. С какво да помогна?',
      ),
    ],
  },
];

/** Conversation with the family doctor about a rash, with a referral, and later about a prescription. */
export const familyDoctor: Day[] = [
  {
    ago: 35,
    lines: [
      me(
        'I have a rash on my forearm. It itches at night.',
        'Ich habe einen Ausschlag am Unterarm, der nachts juckt.',
        'Имам обрив на ръката, който сърби нощем.',
      ),
      iSend((scene) => ({ images: filesOf(scene, 'IMG_20480.jpg') })),
      sends('consent', {}, rash),
    ],
  },
  {
    ago: 22,
    lines: [
      sends('payment'),
      iSend(({ date, share }) => {
        // Takes the newest payment of the conversation, so one must exist by the time this line is
        // written. Moving the line to an earlier place can make it settle another payment or fail,
        // because `tell` writes the lines strictly in order.
        const payment = share.payments!.at(-1)!;
        // Changes the stored payment in place, so that the conversation and the message below
        // agree on status 2. The settle date is the time of this message: as the last of two lines
        // it falls at 8:00, seven minutes after the payment card.
        Object.assign(payment, { status: 2, provider: 'stripe', settleDate: date });
        // The id links the message to the payment, but price and currency are fixed here and not
        // read from it, so a different amount in the payment wouldn't show up in this message.
        return { paymentMessage: { id: payment.id, type: 1, status: 2, price: 45, currency: 'EUR' } };
      }),
    ],
  },
  {
    ago: 21,
    lines: [
      me(
        'Could you renew my prescription?',
        'Könnten Sie mein Rezept verlängern?',
        'Може ли да подновите рецептата ми?',
      ),
      sends('changedPrescription'),
      they('It is ready at your pharmacy.', 'Es liegt in Ihrer Apotheke bereit.', 'Готова е и Ви чака в аптеката.'),
    ],
  },
];
