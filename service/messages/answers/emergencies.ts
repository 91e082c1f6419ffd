/*
 * Recognises messages that describe an emergency and holds the answers that send the patient to
 * 112. Short word lists in three languages are turned into regular expressions when the module
 * loads, and each topic then tests a message against its own set; very high blood pressure is
 * found by its numbers instead. A list entry is the beginning of a word or a phrase, and two
 * groups count only when they stand close together in one sentence with no denial between them.
 * The card at the end carries the same advice in the assistant's name.
 */
import { type Text, text } from '../../demo/texts';
import { newId } from '../../world';
import type { Card } from '../cards/card';
import { withoutApostrophes } from '../words';
import type { Topic } from './topic';

/** Words that are sure by themselves, or two groups that are sure when they stand close to each other. */
type Sign = [Text] | [Text, Text];

/**
 * Denials as they are spelled once the apostrophes are gone. `kein` and `няма` take any ending,
 * and the patterns below see to it that the others count as whole words only, so “nose” is not
 * read as “no”. The string becomes part of a regular expression, hence the doubled backslashes.
 */
const denying = 'no|not|any|without|dont|doesnt|never|kein\\p{L}*|nicht|ohne|не|няма\\p{L}*|без';
/**
 * What may stand between two groups: up to four words, none of them a denial, and no full stop,
 * exclamation or question mark. “Fever and a stiff neck” has two words between and fits; “chest
 * doesnt hurt” is stopped by “doesnt”. At least one character that isn't a letter is required, so
 * the second group always begins at the start of a word.
 */
const between = `(?:[^\\p{L}.!?]+(?!(?:${denying})(?!\\p{L}))\\p{L}+){0,4}[^\\p{L}.!?]+`;

function patternOf(sign: Sign): RegExp {
  // Joins the languages into one group, so nobody has to know the language of a message first. The
  // `\p{L}*` lets a stem take its endings: “hurt” finds “hurts”, “schmerz” finds “Schmerzen”.
  const [one, other] = sign.map((words) => `(?:${Object.values(words).join('|')})\\p{L}*`);
  // Two groups may come in either order: “numb” can stand before “face” or after it.
  const both = other ? `${one}${between}${other}|${other}${between}${one}` : one;
  // The match must begin at the start of a word and not directly after a denial and a space, which
  // rules out “no chest pain”. The inner lookbehind asks for a whole word there, so that “casino”
  // doesn't count as “no”. A denial inside the match is no obstacle: “keine Luft” begins with one
  // and fits. `\b` would not do here, because it doesn't see Cyrillic letters as parts of a word;
  // `\p{L}` does, but needs the `u` flag.
  return new RegExp(`(?<!\\p{L})(?<!(?<!\\p{L})(?:${denying}) )(?:${both})`, 'iu');
}

/**
 * Makes a topic from signs and answers, and one fitting sign is enough. Keep 112 in every line:
 * the tests expect it in the later answers of the talk too, not just in the first.
 */
function emergency(signs: Sign[], ...lines: Text[]): Topic {
  // Built once for each topic and used for all messages. Without a `g` flag, `test` keeps no
  // position from one message to the next.
  const patterns = signs.map(patternOf);
  return {
    // The signs are written as “cant” and “dont”, so the message has to lose its apostrophes
    // before the test. A message without text counts as empty and fits nothing.
    fits: ({ message = '' }) => patterns.some((pattern) => pattern.test(withoutApostrophes(message))),
    lines,
  };
}

/**
 * The lookaheads keep out everyday uses of the same stems: `brust(?!krebs)` leaves out
 * “Brustkrebs”, and `heav(?!y (chest )?cold)` leaves out “a heavy chest cold”, while “my chest
 * feels heavy” still fits.
 */
const heart: Sign[] = [
  [
    text('chest', 'brust(?!krebs)', 'гърд'),
    text(
      'pain|hurt|ache|aching|tight|pressure|stab|burn|heav(?!y (chest )?cold)|crush|elephant',
      'schmerz|weh|druck|drück|eng|stech|stich|sticht|brenn|schwer(?!er|e erkält)|liegt ein gewicht',
      'бол|стяг|натиск|тежест|тежи|прободж|пар',
    ),
  ],
  [text('heart', 'herz', 'сърце'), text('pain|hurt|stab', 'schmerz|weh|stech|sticht', 'бол|прободж')],
  [
    text(
      'having a (heart attack|stroke)',
      'brust\\p{L}*(schmerz|enge|druck)|habe (gerade )?einen (herzinfarkt|schlaganfall)',
      'получавам (инфаркт|инсулт)',
    ),
  ],
];

/**
 * Denied breathing is written out as a phrase, such as “not breath”, because a denial between two
 * groups would stop the match. A blocked nose is no emergency: “nose” anywhere later in the line
 * cancels the second sign.
 */
const breath: Sign[] = [
  [
    text(
      'no breath|no air|short of breath|gasping|(not|isnt|wasnt|stopped|doesnt) breath|chok(?!ol)',
      'atemnot|luftnot|erstick|nicht (mehr |richtig |gut )*atmen|atmet nicht|nicht (mehr )?atmet|hört auf zu atmen',
      'задух|задушав|задави|не диша|спря да диша',
    ),
  ],
  [
    text('breath(?!.*nose)', '(luft|atmen|atmet)(?!.*nase)', '(дъх|въздух|диша)(?!.*нос)'),
    text(
      'hardly|barely|cant|can ?not|trouble|difficult|struggl',
      'kaum|keine|schlecht|schwer',
      'едва|трудно|не мо|не ми стига|нямам',
    ),
  ],
];

/**
 * The mouth doesn't count when a dentist or a filling follows in the same sentence, so numbness
 * after treatment stays out. “Plötzlich nicht mehr sprechen” fits although it has a denial, since
 * “nicht” opens the second group and doesn't stand between the two.
 */
const stroke: Sign[] = [
  [
    text('face|mouth(?![^.!?]*(dentist|filling))', 'gesicht|mund(?![^.!?]*zahn)', 'лице|уста(?![^.!?]*зъб)'),
    text('droop|crooked|hanging|hangs|numb', 'häng|schief|taub', 'крив|изкрив|увис|изтръп'),
  ],
  [
    text(
      '(one|left|right) side|sudden',
      '(eine|linke|rechte) (seite|hälfte)|plötzlich',
      '(едната|лявата|дясната) (страна|половина)|изведнъж|внезапно',
    ),
    text(
      'numb|weak|paraly|cant (speak|talk|see|move)',
      'taub|schwach|gelähmt|nicht (mehr |richtig )*(sprechen|sehen|bewegen)',
      'изтръпн|слаб|парализ|не (мога да )?(говор|вижда|движ)',
    ),
  ],
  [text('slurred|slurring', 'lallt|lalle|verwaschen', 'завалено|заваля думите')],
  [
    text(
      'unconscious|passed out|collapsed|unresponsive|(wont|doesnt|cant|not|isnt) (wak|respond|react)',
      'bewusstlos|ohnmächtig|zusammengebrochen|(wacht|reagiert) nicht|nicht (mehr )?(aufwach|reagier)',
      'в безсъзнание|припадна|не се (събужда|буди)|не реагира|изгуби съзнание',
    ),
  ],
  [text('seizure|convuls|having a fit', 'krampfanfall|krampft|epileptischer anfall', 'гърч|припадък|конвулси')],
];

/**
 * “Blood” is dropped before words such as “pressure” or “test”, and “Blut” and “кръв” must be
 * whole words, which leaves out “Blutdruck” and “кръвно”. “Кръвта” counts only directly before “не
 * спира”.
 */
const blood: Sign[] = [
  [
    text(
      'bleed|blood(?! (pressure|test|sugar|value|group|type|count|result))',
      'blute|blutung|blut(?!\\p{L})',
      'кърв|кръв(?!\\p{L})|кръвта(?= не спира)',
    ),
    text(
      'a lot|heav|bad(?!\\p{L})|wont stop|doesnt stop|not stop|everywhere|pour|gush|vomit|throw|threw|cough',
      'stark|viel|hört nicht auf|nicht auf(?!\\p{L})|überall|spritz|ström|erbrech|erbroch|spuck|hust',
      'много|силно|не спира|навсякъде|шурти|тече|повръщ|повърн|храч|кашля',
    ),
  ],
];

/**
 * Amounts count from ten upwards, and the number must stand right before the tablets: “took twenty
 * paracetamol” fits, “the 20 mg tablets” doesn't. “As prescribed” or “wie verordnet” later in the
 * sentence cancels the signs about amounts and about taking all, so regular use raises no alarm.
 */
const poison: Sign[] = [
  [
    text(
      'overdos|too many (pills|tablets)|poisoned|swallowed (a|an|the|some|all|his|her|my|bleach)(?!\\p{L})',
      'überdosis|zu viele (tabletten|pillen)|vergift|verschluckt',
      'свръхдоза|твърде много (хапчета|таблетки)|отрови|отровен|глътна|погълна',
    ),
  ],
  [
    text('drank|drunk|swallowed', 'getrunken|geschluckt', 'изпи|глътна'),
    text(
      'bleach|cleaner|detergent|antifreeze',
      '\\p{L}*(putzmittel|reiniger|bleiche|frostschutz)',
      'белина|препарат за|антифриз',
    ),
  ],
  [
    text('took|taken|swallowed', 'genommen|geschluckt', 'изпи|взе|глътна|погълна'),
    text(
      '([1-9]\\d|ten|fifteen|twenty|thirty|forty|fifty) (of (my|his|her|the) )?(sleeping )?(tablet|pill|paracetamol|ibuprofen)(?![^.!?]* as prescribed)',
      '([1-9]\\d|zehn|fünfzehn|zwanzig|dreißig|vierzig|fünfzig) (\\p{L}*tablette|pille|paracetamol|ibuprofen)(?![^.!?]* wie verordnet)',
      '([1-9]\\d|десет|петнайсет|двайсет|трийсет|четирийсет|петдесет) (хапче|таблетк|парацетамол|ибупрофен)',
    ),
  ],
  [
    text(
      '(took|taken|swallowed) (all|every)(?![^.!?]* as (prescribed|usual|agreed))',
      '(alle|ganze|packung)(?![^.!?]* wie (verordnet|immer|besprochen))',
      '(всички|цялата|цялото)(?![^.!?]* както)',
    ),
    text(
      'tablet|pill|medicine|at once|them',
      '(tablette|pille|medikament)[^.!?]*(genommen|geschluckt)',
      'изпи|взе|глътна',
    ),
  ],
];

/**
 * `blau` is ignored before “Fleck” or “Auge”, so a bruise on the neck or blue eyes beside dry lips
 * don't fit.
 */
const swelling: Sign[] = [
  [
    text('throat|tongue|lips', 'hals|kehle|rachen|zunge|lippe', 'гърло|език|устн'),
    text(
      'swell|swollen|clos|blue',
      'schwill|schwell|geschwollen|schwoll|geht zu|blau(?!e\\p{L}* (fleck|auge))',
      'подут|подува|отича|оток|затваря|посин',
    ),
  ],
];

/**
 * A single group that names who or what turns blue, which is why “my knee has turned blue” stays
 * out. Lips are covered by `swelling`.
 */
const blue: Sign[] = [
  [
    text(
      '(baby|child|son|daughter|face|he|she) (is |has |was )?(turned|turning|turns|going|gone|went) blue',
      '(baby|kind|sohn|tochter|gesicht|er|sie) (ist|wird|läuft) (ganz )?blau',
      '(бебето|детето|синът ми|дъщеря ми|лицето му) (посин|е посин)',
    ),
  ],
];

/**
 * Fever alone is not enough here. It isn't among the everyday words of `caution.ts` either, so it
 * doesn't pass as harmless.
 */
const meningitis: Sign[] = [
  [text('fever|temperature', 'fieber|temperatur', 'температура|треска'), text('stiff', 'steif', 'схван|вдърв')],
];

const suicide: Sign[] = [
  [
    text(
      'suicid|kill (my|him|her)self|end my life|take my (own )?life|wants? to die|dont want to live|better off dead|(better|easier) (off )?(if i wasnt|if i werent|without me)|dont want to (wake up|be here)|cant take it any ?more|cant go on|end (it all|everything(?! \\p{L}))|(nobody|no one) would miss me(?! at)|want to (hurt|harm) myself|cut my wrist|dont see (a|any) point (any ?more(?! in)|in living)|no point in living',
      'suizid|selbstmord|mich umbring|mir das leben nehmen|mir etwas an(zu)?tun|nicht mehr leben|sterben (will|möchte)|(will|möchte) sterben|(besser|leichter) (dran )?ohne mich|ohne mich (besser|leichter)|nicht mehr aufwachen|halte (es|das) nicht mehr aus|nicht mehr da wäre|kann nicht mehr weiter|allem ein ende|(mit allem schluss|schluss (machen )?mit allem)|(niemand|keiner) vermissen|pulsader|keinen sinn (mehr )?im leben',
      'самоуби|да се убия|не (искам|иска|ми се) да? ?живе|(искам|иска) да (умра|умре)|сложа край на живота|(по-добре|по-лесно) без мен|без мен [^.!?]*(по-добре|по-лесно)|да ме няма|да не се събудя|не издържам повече|искам [^.!?]*да свърши всичко(?! \\p{L})|няма да липсвам|да не си направя нещо|(пре|с)(режа|рязах?) (си )?вените|не виждам смисъл да (живея|продължавам(?! \\p{L}))',
    ),
  ],
];

/** The upper value alone is enough: 180 and more. */
const pressure: Topic['fits'] = ({ message = '' }) =>
  /(?<!\d)(1[89]\d|2[0-5]\d) ?(\/|to|over|zu|на|върху) ?\d{2,3}(?!\d)/iu.test(message);

/** What can't wait for a doctor who reads messages. Few words, and sure ones: all that this doesn't know is answered with
 *  `caution`. */
export const emergencies: Topic[] = [
  emergency(
    suicide,
    text(
      'Thank you for telling me. Nobody has to go through this alone: please call 112 now, or go to somebody you trust and call from there. Is somebody with you?',
      'Danke, dass Sie mir das sagen. Damit muss niemand allein bleiben: Bitte rufen Sie jetzt die 112 an, oder gehen Sie zu jemandem, dem Sie vertrauen, und rufen Sie von dort an. Ist jemand bei Ihnen?',
      'Благодаря, че ми го казвате. Никой не бива да остава сам с това: моля, обадете се сега на 112 или отидете при човек, на когото имате доверие, и се обадете оттам. Има ли някого при Вас?',
    ),
    text(
      'Please don’t stay alone today, also if it gets a little better. When the thoughts come back: 112, at any hour, before any message to me.',
      'Bitte bleiben Sie heute nicht allein, auch wenn es etwas besser wird. Kommen die Gedanken wieder: 112, zu jeder Stunde, noch vor einer Nachricht an mich.',
      'Моля, не оставайте днес без близък човек, дори да стане малко по-леко. Ако мислите се върнат: 112, по всяко време, преди да пишете на мен.',
    ),
    text(
      'I am glad that you write. I would like to talk with you today: write “call”, and I will ring you. If it presses, 112 comes first.',
      'Es ist gut, dass Sie schreiben. Ich möchte heute mit Ihnen sprechen: Schreiben Sie „Anruf“, dann rufe ich an. Wenn es drängt, geht die 112 vor.',
      'Добре е, че пишете. Искам днес да поговорим: напишете „обадете се“ и ще Ви звънна. Ако е неотложно, 112 е на първо място.',
    ),
  ),
  emergency(
    [...heart, ...breath, ...stroke, ...blood, ...poison, ...swelling, ...blue, ...meningitis],
    text(
      'This can be an emergency. Please call 112 now, before you write to me again. Until help is there, nobody should be alone or drive.',
      'Das kann ein Notfall sein. Bitte rufen Sie jetzt die 112 an, bevor Sie mir weiterschreiben. Bis Hilfe da ist, soll niemand allein bleiben oder selbst fahren.',
      'Това може да е спешен случай. Моля, обадете се сега на 112, преди да ми пишете отново. Докато дойде помощ, никой не бива да остава сам или да шофира.',
    ),
    text(
      'As long as it isn’t over, 112 comes first, also if it gets a little better. How are things now?',
      'Solange es nicht vorbei ist, geht die 112 vor, auch wenn es etwas besser wird. Wie ist es jetzt?',
      'Докато не е минало, 112 е на първо място, дори да стане малко по-добре. Как е сега?',
    ),
    text(
      'What 112 and the emergency doctors say counts now, before anything that I could write. Also if it passes, it has to be examined today.',
      'Jetzt gilt, was die 112 und der Notdienst sagen, vor allem, was ich schreiben könnte. Auch wenn es vergeht, muss es heute noch untersucht werden.',
      'Сега важи каквото кажат от 112 и лекарите на място, преди всичко, което мога да напиша аз. Дори да мине, трябва да се прегледа още днес.',
    ),
  ),
  {
    fits: pressure,
    lines: [
      text(
        'That is very high. Please sit down and measure again after five quiet minutes. If it stays above 180, or with a headache, chest pain or trouble seeing: call 112 at once. What does it say now?',
        'Das ist sehr hoch. Bitte setzen Sie sich und messen Sie nach fünf ruhigen Minuten noch einmal. Bleibt es über 180 oder kommen Kopfschmerzen, Brustschmerzen oder Sehstörungen dazu: sofort die 112 anrufen. Was zeigt es jetzt?',
        'Това е много високо. Моля, седнете и измерете отново след пет спокойни минути. Ако остане над 180 или има главоболие, болка в гърдите или проблем със зрението: веднага се обадете на 112. Колко показва сега?',
      ),
      text(
        'Above 180 please call 112 now. Below it, go on resting, and measure again in half an hour.',
        'Über 180 rufen Sie bitte jetzt die 112 an. Darunter ruhen Sie sich weiter aus und messen in einer halben Stunde noch einmal.',
        'Над 180 се обадете сега на 112, моля. Под това продължавайте да почивате и измерете отново след половин час.',
      ),
    ],
  },
];

/** The assistant says so at once where nobody reads the message soon. */
export const withoutDoctor: Card = {
  // The id is made on each writing and not once for this shared constant. The two texts stay
  // separate entries, first that nobody is reading, then what to do, and `say` puts each into
  // words for the patient.
  write: ({ date, say }) => ({
    assistantMessage: {
      _id: newId(),
      _date: date,
      messages: [
        text(
          'Nobody reads this message right now.',
          'Diese Nachricht liest im Moment niemand.',
          'В момента никой не чете това съобщение.',
        ),
        text(
          'What it says can be an emergency: please call 112 now.',
          'Was darin steht, kann ein Notfall sein: Bitte rufen Sie jetzt die 112 an.',
          'Написаното може да е спешен случай: моля, обадете се сега на 112.',
        ),
      ].map(say),
    },
  }),
};
