/*
 * Answers messages by what they carry: payments, a finished test or questionnaire, files, sound or
 * an urgent mark, and at the end those that announce a picture. answersTo searches this list
 * before feelings and subjects and takes the first topic that fits some unanswered message, so a
 * payment sent after a photo is still answered first. Lines are not used up: those not said lately
 * come first, then the one said longest ago. Results of the tests count by being truthy.
 */
import { text } from '../../demo/texts';
import { about, type Topic } from './topic';

/**
 * Must equal the status of the payment message in type as well as value.
 */
const PAID = 2;
/**
 * Makes the test for a topic about one type of file. A missing docType is read as a picture, and a
 * message without images fits nothing. One file of the type suffices, so a message with a video
 * and a picture passes both tests and gets the answer for the video, whose topic comes first.
 */
const hasFile =
  (docType: string): Topic['fits'] =>
  ({ images = [] }) =>
    images.some((image) => (image.docType ?? 'file_image') === docType);

/** What comes with more than words, or is about to, and messages that are marked. */
export const sent: Topic[] = [
  {
    // Must come before the next topic, whose test is also true for paid messages.
    fits: ({ paymentMessage }) => paymentMessage?.status === PAID,
    lines: [
      text(
        'Thank you, the payment has arrived. What can I do for you?',
        'Danke, die Zahlung ist da. Was kann ich für Sie tun?',
        'Благодаря, плащането пристигна. С какво мога да помогна?',
      ),
    ],
  },
  {
    // What arrives here has a payment that is not PAID, since answersTo stops at the first topic
    // that fits.
    fits: ({ paymentMessage }) => paymentMessage,
    lines: [
      text(
        'That is all right. Write to me whenever you need me.',
        'Das ist in Ordnung. Schreiben Sie mir, wann immer Sie mich brauchen.',
        'Няма проблем. Пишете ми, когато имате нужда.',
      ),
    ],
  },
  {
    // Tests for presence alone. With a single line in the topic, answersTo repeats it for each
    // further test that is sent.
    fits: ({ botData }) => botData,
    lines: [
      text(
        'Thank you for the test. With these answers I can help you more quickly.',
        'Danke für den Test. Mit diesen Antworten kann ich Ihnen schneller helfen.',
        'Благодаря за теста. С тези отговори мога да Ви помогна по-бързо.',
      ),
    ],
  },
  {
    // An exact match on the type of system message; the patient's text plays no part.
    fits: ({ systemMessageType }) => systemMessageType === 'medicalFormCompletedMessage',
    lines: [
      text(
        'Thank you for filling in the questionnaire. I will go through your answers today and write to you. If anything gets worse until then, don’t wait for that.',
        'Danke, dass Sie den Fragebogen ausgefüllt haben. Ich gehe Ihre Antworten heute durch und schreibe Ihnen. Wird bis dahin etwas schlimmer, warten Sie nicht darauf.',
        'Благодаря, че попълнихте въпросника. Днес ще прегледам отговорите и ще Ви пиша. Ако дотогава нещо се влоши, не чакайте.',
      ),
    ],
  },
  {
    fits: hasFile('file_video'),
    lines: [
      text(
        'Thank you for the video. I will watch it in peace and write to you today.',
        'Danke für das Video. Ich sehe es mir in Ruhe an und schreibe Ihnen heute noch.',
        'Благодаря за видеото. Ще го изгледам спокойно и ще Ви пиша още днес.',
      ),
    ],
  },
  {
    fits: hasFile('file_image'),
    lines: [
      text(
        'Thank you, the picture has arrived. I will look at it closely and write to you today.',
        'Danke, das Bild ist da. Ich sehe es mir genau an und schreibe Ihnen heute noch.',
        'Благодаря, снимката пристигна. Ще я разгледам подробно и ще Ви пиша още днес.',
      ),
      text(
        'Thank you, I have this one, too. Is there anything in it that I should look at first?',
        'Danke, auch dieses habe ich. Worauf soll ich zuerst achten?',
        'Благодаря, получих и тази. На какво да обърна внимание най-напред?',
      ),
    ],
  },
  {
    // The rest after videos and pictures. It gives a number, and 0 for an empty list counts as no
    // fit, just as undefined does for a message without files.
    fits: ({ images }) => images?.length,
    lines: [
      text(
        'Thank you, the document has arrived. I will read it today, and write to you if I have a question about it.',
        'Danke, das Dokument ist da. Ich lese es heute und schreibe Ihnen, wenn ich dazu eine Frage habe.',
        'Благодаря, документът пристигна. Ще го прочета днес и ще Ви пиша, ако имам въпрос.',
      ),
    ],
  },
  {
    // answersTo goes through topics first and messages second: if a picture and a recording both
    // wait for an answer, the picture's topic above wins and the recording gets no line of its
    // own.
    fits: ({ audio }) => audio,
    lines: [
      text(
        'Thank you, I have listened to your message. I will think about it and write to you today.',
        'Danke, ich habe Ihre Nachricht angehört. Ich denke darüber nach und schreibe Ihnen heute noch.',
        'Благодаря, изслушах съобщението Ви. Ще помисля и ще Ви пиша още днес.',
      ),
      text(
        'Thank you, I have heard this one, too. What matters most to you in it?',
        'Danke, auch diese habe ich gehört. Was ist Ihnen daran am wichtigsten?',
        'Благодаря, чух и това. Кое е най-важното за Вас в него?',
      ),
    ],
  },
  {
    // The first line names 112 in its English text, which is where answersTo looks before it adds
    // a caution, so the number isn't given twice. The second line has none and gets a caution when
    // the patient's words are not harmless. Keep the number in the English text when changing it.
    fits: ({ isUrgent }) => isUrgent,
    lines: [
      text(
        'I am here. If it can’t wait for my next answer, please call 112. What has happened?',
        'Ich bin da. Wenn es nicht bis zu meiner nächsten Antwort warten kann, rufen Sie bitte die 112 an. Was ist passiert?',
        'Тук съм. Ако не може да чака до следващия ми отговор, моля, обадете се на 112. Какво се случи?',
      ),
      text(
        'I would like to talk with you at once: write “call”, and I will ring you.',
        'Ich möchte gleich mit Ihnen sprechen: Schreiben Sie „Anruf“, dann rufe ich an.',
        'Искам веднага да поговорим: напишете „обадете се“ и ще Ви звънна.',
      ),
    ],
  },
  about(
    text(
      '(send|show) you|(look at|see) (my|a|this|the) (picture|photo|video)',
      'ihnen [^.!?]*(schick|send|zeig)|(mein|ein|das) (bild|foto|video) (ansehen|anschauen)',
      '(да|ще) ви (из)?(прат|покаж)|(погледн|види)\\p{L}* [^.!?]*снимк',
    ),
    text(
      'Yes, please: pictures, videos and documents come to me with the button beside your text.',
      'Ja, gern: Bilder, Videos und Dokumente kommen mit dem Knopf neben Ihrem Text zu mir.',
      'Да, моля: снимки, видео и документи се изпращат с бутона до текста.',
    ),
  ),
];
