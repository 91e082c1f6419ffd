/*
 * Pairs tests for incoming messages with prepared lines in English, German and Bulgarian. The
 * first topics look at what a message carries, such as a payment, a test, a form, files, sound or
 * a mark, and the later ones at its words. Narrow tests stand above the wider ones that would also
 * accept the same message, so the list has to be read from the top and left at the first fit.
 * Several tests hand back the field itself instead of a boolean, so their result counts by being
 * truthy or not.
 */
import { text } from '../../demo/texts';
import { clausesOf, holds } from '../words';
import { isQuestion } from './small-talk';
import { about, type Topic } from './topic';

/**
 * Compared strictly with the status of a payment message, so the same digit as a string would not
 * match.
 */
const PAID = 2;
/**
 * Builds a test for one type of file. One matching entry is enough, and an entry without docType
 * counts as a picture. With images of [{}, { docType: 'file_video' }] the tests for video and for
 * picture both hold, so the order of their topics decides. A message without images gives false.
 */
const hasFile =
  (docType: string): Topic['fits'] =>
  ({ images = [] }) =>
    images.some((image) => (image.docType ?? 'file_image') === docType);

/**
 * Alternatives for relief. The bare word for “better” is enough, while “gone” needs one of the
 * listed complaints or “it” before it, since a lost appetite is also gone.
 */
const better = text(
  'better|(pain|fever|cough|rash|it)( is|s) gone',
  'besser|(schmerz|fieber|husten|ausschlag) ist (weg|vorbei)|es ist weg',
  'по-добре|мина ми|отшумя',
);
/**
 * Takes back what better found when the same clause denies it, asks it or ties it to a condition:
 * “should it get better” is no good news. Stems such as “isn” and “doesn” stand for the forms with
 * an apostrophe. The lookahead after “ли” keeps longer words that begin with it from counting.
 */
const notYet = text(
  'no|isn|doesn|never|if|when|would|should|worse',
  'nicht|kein|wenn|beim|wäre|schlechter',
  'не|ако|когато|като|щом|ли(?!\\p{L})|по-зле',
);

/**
 * Wide words are narrowed here: English asks for “have cancer”, so that “cancer screening” doesn't
 * bring condolences, and the German group may not run on into a longer word such as
 * “Krebsvorsorge”.
 */
const loss = text(
  'died|passed away|funeral|have cancer',
  '(gestorben|verstorben|krebs)(?!\\p{L})|beerdigung',
  'почина|погребени|имам рак',
);

/** What is answered first, whatever the talk is about. */
export const kinds: Topic[] = [
  {
    // Has to stay above the next topic, which accepts payments of every status and would otherwise
    // answer a paid one as if nothing had been paid.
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
    // Reached by payments whose status is not PAID, because the topic above has taken the others.
    // The line therefore thanks for nothing and asks for nothing.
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
    // The presence of the data is enough; its content is not looked at, so the line speaks of the
    // answers in general.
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
    // The type has to match this string exactly. Other system messages fall through to the tests
    // below.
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
    // Takes files of the types that the two topics above leave over, and so must follow them:
    // placed higher, it would call a picture a document. An empty list has length 0 and doesn't
    // fit.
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
    // Stands below the files, so a message with both a file and sound is answered for its file.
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
    // Looks at the mark alone, whatever the text says. Since files and sound come earlier in the
    // list, this answers marked messages that carry neither; the first line names 112 and asks
    // what happened, as the mark itself tells nothing.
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
    text('(send|show) you', 'ihnen [^.!?]*(schick|send|zeig)', '(да|ще) ви (из)?(прат|покаж)'),
    text(
      'Yes, please: pictures, videos and documents come to me with the button beside your text.',
      'Ja, gern: Bilder, Videos und Dokumente kommen mit dem Knopf neben Ihrem Text zu mir.',
      'Да, моля: снимки, видео и документи се изпращат с бутона до текста.',
    ),
  ),
  {
    fits: ({ message = '' }) => !isQuestion(message) && holds(message, loss),
    lines: [
      text(
        'I am so sorry. How are you yourself?',
        'Das tut mir sehr leid. Wie geht es Ihnen selbst?',
        'Много съжалявам. А Вие самите как сте?',
      ),
      text(
        'Thank you for telling me. Take the time that you need; I am here.',
        'Danke, dass Sie mir das sagen. Nehmen Sie sich die Zeit, die Sie brauchen; ich bin da.',
        'Благодаря, че ми го казвате. Дайте си толкова време, колкото Ви трябва; тук съм.',
      ),
      text(
        'I am thinking of you. Write whenever you want to talk.',
        'Ich denke an Sie. Schreiben Sie, wann immer Sie reden möchten.',
        'Мисля за Вас. Пишете винаги, когато Ви се говори.',
      ),
    ],
  },
  {
    fits: ({ message = '' }) =>
      !message.includes('?') && clausesOf(message).some((clause) => holds(clause, better) && !holds(clause, notYet)),
    lines: [
      text(
        'I am glad to hear that. Write to me if it comes back.',
        'Das freut mich. Schreiben Sie mir, wenn es wiederkommt.',
        'Радвам се да го чуя. Пишете ми, ако се появи отново.',
      ),
      text(
        'Good. Then we leave it at that for now.',
        'Gut. Dann belassen wir es erst einmal dabei.',
        'Добре. Тогава засега оставяме така.',
      ),
    ],
  },
  about(
    text(
      'tired of|depress|lonely|hopeless|afraid|scared|worr|anxious|panic|nervous|fear',
      'depress|einsam|hoffnungslos|verzweif|angst|sorge|panik|fürchte|beunruhig|nervös',
      'депрес|самотн|безнадежд|отча|страх|притесн|тревож|тревог|паник|безпоко',
    ),
    text(
      'I understand that this worries you. What do you fear most?',
      'Ich verstehe, dass Ihnen das Sorgen macht. Was befürchten Sie am meisten?',
      'Разбирам, че това Ви тревожи. От какво се опасявате най-много?',
    ),
    text(
      'It is good that you say so. Let us go through it together: write “call”, and I will ring you.',
      'Gut, dass Sie es sagen. Gehen wir es zusammen durch: Schreiben Sie „Anruf“, dann rufe ich an.',
      'Добре, че го казвате. Нека го обсъдим заедно: напишете „обадете се“ и ще Ви звънна.',
    ),
    text(
      'That is hard to bear. What would make the next hours easier for you?',
      'Das ist schwer auszuhalten. Was würde Ihnen die nächsten Stunden leichter machen?',
      'Това се понася трудно. Какво би направило следващите часове по-леки за Вас?',
    ),
  ),
  about(
    text(
      '(merry|happy) (christmas|new year|holidays|easter)',
      '(frohe|schöne) (weihnachten|feiertage|ostern)|gutes neues jahr',
      '(весела|честита) (коледа|нова година)|весели празници',
    ),
    text(
      'Thank you, the same to you and your family.',
      'Danke, Ihnen und Ihrer Familie auch.',
      'Благодаря, и на Вас и семейството Ви.',
    ),
  ),
  about(
    text(
      '(bye|good night)(?!\\p{L})|see you (soon|then)',
      'tschüs|auf wiedersehen|gute nacht|bis bald|schönen (tag|abend)',
      'довиждане|лека нощ|хубав ден|лек ден|чао',
    ),
    text('Goodbye, and take care.', 'Auf Wiedersehen, und alles Gute.', 'Довиждане и всичко добро.'),
  ),
];
