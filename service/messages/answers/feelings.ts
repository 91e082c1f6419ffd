/*
 * Answers what moves a patient: a loss, relief, worry, holiday wishes and a goodbye, in English,
 * German and Bulgarian. A topic pairs a test for a message with the lines that answer it. Once
 * emergencies, support talks and wished cards are dealt with, answersTo searches this list behind
 * sent and takes the first topic that fits some unanswered message, so the order of topics decides
 * and not that of the messages. The lines come in turn, and after the last one the line said
 * longest ago returns. What was said is recognised by its text in the conversation.
 */
import { text } from '../../demo/texts';
import { clausesOf, holds } from '../words';
import { isQuestion } from './small-talk';
import { about, type Topic } from './topic';

/**
 * Names what may be gone, because other things that go are no relief: “the fever is gone” counts,
 * “my appetite is gone” does not.
 */
const better = text(
  'better|(pain|fever|cough|rash|it)( is|s) gone',
  'besser|(schmerz|fieber|husten|ausschlag) ist (weg|vorbei)|es ist weg',
  'по-добре|мина ми|отшумя',
);
const notYet = text(
  'no|isn|doesn|never|if|when|would|should|worse',
  'nicht|kein|wenn|beim|wäre|schlechter',
  'не|ако|когато|като|щом|ли(?!\\p{L})|по-зле',
);

/**
 * The German words must end where they stand, so “Krebs” counts but “Krebsvorsorge”, a screening,
 * does not. In English and Bulgarian the verb before the illness does the same work.
 */
const loss = text(
  'died|passed away|funeral|have cancer',
  '(gestorben|verstorben|krebs)(?!\\p{L})|beerdigung',
  'почина|погребени|имам рак',
);

/** What a doctor takes up first, whatever the talk is about. */
export const feelings: Topic[] = [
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
    // Both patterns are tried on the same clause, so a “not” elsewhere in the message doesn't hide
    // a clause that tells of relief. A question mark anywhere rules out the whole message.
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
