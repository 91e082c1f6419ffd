/*
 * Scripts a conversation about an injured knee as data for `tell`, from the first question through
 * pictures, a video and a call to a plan and a later relapse. The doctor's request for a video is
 * wrapped in `answered`, which marks the card as done, and the patient's video follows directly
 * after it. Removing one of the two would leave the card and the conversation in disagreement.
 */
import { filesOf } from '../../messages/cards/documents';
import { answered, type Day, iSend, me, sends, they } from './story';

/**
 * The second day ends at 17:00, so its four lines fall at 16:39, 16:46, 16:53 and 17:00. The call
 * is sent without `callConnected: true`, unlike the call in the heart story, and the doctor's next
 * message says that the attempt failed.
 */
export const knee: Day[] = [
  {
    ago: 33,
    lines: [
      me(
        'Hello, since my fall in the garden my right knee hurts when I go downstairs.',
        'Guten Tag, seit meinem Sturz im Garten tut mir beim Treppabgehen das rechte Knie weh.',
        'Здравейте, откакто паднах в градината, дясното коляно ме боли, когато слизам по стълби.',
      ),
      they(
        'Is it swollen, and do you have a picture from the hospital?',
        'Ist es geschwollen, und haben Sie ein Bild vom Krankenhaus?',
        'Подуто ли е и имате ли снимка от болницата?',
      ),
      iSend((scene) => ({ images: filesOf(scene, 'knee-x-ray.jpg', 'knee.dcm') })),
      they(
        'The bones are fine. Please show me how you bend it.',
        'Die Knochen sind in Ordnung. Bitte zeigen Sie mir, wie Sie es beugen.',
        'Костите са здрави. Моля, покажете ми как го сгъвате.',
      ),
      answered(sends('videoRequest')),
      iSend((scene) => ({ images: filesOf(scene, 'knee-exercise.mp4') })),
    ],
  },
  {
    ago: 31,
    hour: 17,
    lines: [
      sends('audioCall'),
      sends('callEnd'),
      they(
        'I have tried to call you. It is nothing urgent, so I am sending you a plan.',
        'Ich habe versucht, Sie anzurufen. Es ist nichts Dringendes, daher schicke ich Ihnen einen Plan.',
        'Опитах да Ви се обадя. Не е спешно, затова Ви изпращам план.',
      ),
      sends('treatmentPlan'),
    ],
  },
  {
    ago: 2,
    lines: [
      me(
        'My knee hurts again on the stairs.',
        'Mein Knie tut auf der Treppe wieder weh.',
        'Коляното отново ме боли по стълбите.',
      ),
      sends('documentToSign'),
      they(
        'Please rest it for another two days, then start the exercises again.',
        'Bitte schonen Sie es noch zwei Tage und beginnen Sie dann wieder mit den Übungen.',
        'Моля, щадете го още два дни и после започнете отново упражненията.',
      ),
    ],
  },
];
