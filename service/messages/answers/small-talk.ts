import { text } from '../../demo/texts';
import { about, type Topic } from './topic';

const startOfQuestion = new RegExp(
  `^[^\\p{L}]*(${[
    'can|may|should|shall|would|is|are|do|does|did|what|why|how|when (do|does|will|is|are|can)|which|who',
    'kann|darf|soll|muss|ist|sind|hat|was|warum|wie|wann|wo|welche|wer',
    'мога|може|трябва|какво|какъв|каква|защо|как|кога|къде|кой|коя',
  ].join('|')})(?!\\p{L})`,
  'iu',
);

/** Many ask without the sign for it. */
export const isQuestion = (message: string): boolean => message.includes('?') || startOfQuestion.test(message);

/**
 * Begins with thanks and has no digit after it. A number suggests that the question was answered
 * after all: “Thanks, about 7” is an answer, “Thanks, doctor” is not. \P{N} also matches line
 * breaks, so the rule spans several joined messages.
 */
const ONLY_THANKS = /^[^\p{L}]*(thank|thx|dank|благодар|мерси)\P{N}*$/iu;

/** Whoever is asked something may also ask back, or just thank. */
export const isAnswer = (message: string): boolean => !isQuestion(message) && !ONLY_THANKS.test(message);

/**
 * The word must be the whole message apart from signs, digits and spaces: “OK!” fits, “no pain”
 * and an empty message don't. Without the g flag, test keeps no position between calls, so the
 * shared pattern can be used again and again.
 */
export const YES_OR_NO =
  /^[^\p{L}]*(ok|okay|k|yes|no|fine|all right|i see|understood|ja|nein|gut|alles klar|verstanden|ок|да|не|добре|ясно|разбрах)[^\p{L}]*$/iu;

/** Messages that are only polite. */
export const courtesies: Topic[] = [
  about(
    text('(thank|thx)(?!.*\\?)', 'dank(?!.*\\?)', '(благодар|мерси)(?!.*\\?)'),
    text(
      'You are welcome. Write to me whenever you need me.',
      'Gern geschehen. Schreiben Sie mir, wann immer Sie mich brauchen.',
      'Моля. Пишете ми винаги, когато имате нужда.',
    ),
    text('With pleasure. Take care!', 'Sehr gern. Alles Gute!', 'С удоволствие. Всичко добро!'),
  ),
  about(
    text(
      'how are you|(hi|hey|hello|good (morning|evening|afternoon))(?!\\p{L}|.*\\p{L}.*\\?)',
      'wie geht es ihnen|(hallo|guten (tag|morgen|abend))(?!.*\\p{L}.*\\?)',
      'как сте|(здравейте|добър ден|добро утро|добър вечер)(?!.*\\p{L}.*\\?)',
    ),
    text(
      'Hello, good to hear from you. Tell me a little more: how can I help?',
      'Guten Tag, schön, von Ihnen zu hören. Erzählen Sie ein wenig mehr: Wie kann ich helfen?',
      'Здравейте, радвам се, че пишете. Разкажете ми малко повече: как мога да помогна?',
    ),
    text('I am here. What is it about?', 'Ich bin da. Worum geht es?', 'Тук съм. За какво става дума?'),
  ),
  {
    // A bare “no” gets here when no open question of the doctor claims it. After “Has anything
    // changed since yesterday?” the same “no” is an answer, and answersTo gives the next line
    // about fever instead.
    fits: ({ message = '' }) => YES_OR_NO.test(message),
    lines: [
      text(
        'Good. If anything changes, write to me at once.',
        'Gut. Wenn sich etwas ändert, schreiben Sie mir gleich.',
        'Добре. Ако нещо се промени, пишете ми веднага.',
      ),
      text(
        'Then we leave it at that for today.',
        'Dann belassen wir es für heute dabei.',
        'Тогава за днес оставяме така.',
      ),
    ],
  },
];

/** Questions that nothing else fits. */
export const toQuestions = [
  text(
    'I would like to answer that properly. May I come back to it later today?',
    'Das möchte ich in Ruhe beantworten. Darf ich heute noch darauf zurückkommen?',
    'Искам да отговоря на това както трябва. Може ли да се върна на въпроса по-късно днес?',
  ),
  text(
    'That is easier to answer in a talk. Write “call”, and I will ring you.',
    'Das lässt sich leichter im Gespräch beantworten. Schreiben Sie „Anruf“, dann rufe ich an.',
    'На това е по-лесно да отговоря в разговор. Напишете „обадете се“ и ще Ви звънна.',
  ),
  text(
    'Let me look into that. You will hear from me today.',
    'Dem gehe ich nach. Sie hören heute noch von mir.',
    'Ще проверя. Ще Ви отговоря още днес.',
  ),
];

/** All other messages that nothing else fits. */
export const toNews = [
  text(
    'Thank you for telling me. Is there anything else that I should know?',
    'Danke, dass Sie mir das schreiben. Gibt es noch etwas, das ich wissen sollte?',
    'Благодаря, че ми го казвате. Има ли още нещо, което трябва да знам?',
  ),
  text(
    'I see. What would help you most at the moment?',
    'Ich verstehe. Was würde Ihnen im Moment am meisten helfen?',
    'Разбирам. Какво би Ви помогнало най-много в момента?',
  ),
  text(
    'I have made a note of that. We will come back to it when we see each other.',
    'Das habe ich notiert. Wir kommen darauf zurück, wenn wir uns sehen.',
    'Записах си го. Ще се върнем на това, когато се видим.',
  ),
  text(
    'It is good that I know that. I am here if there is more.',
    'Gut, dass ich das weiß. Ich bin da, wenn noch etwas ist.',
    'Добре е, че го знам. Тук съм, ако има още нещо.',
  ),
];
