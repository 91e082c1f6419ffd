/*
 * Decides whether a message is so plainly everyday that its answer needs no word about 112, and
 * holds the sentences for when it isn't. The check starts from the harmless side: a single word
 * outside the lists is enough to fail it, so what is unknown leads to caution and not to silence.
 * The `cautions` are short additions to an answer that fits but doesn't mention 112, while the
 * `toUnclear` texts are whole answers, and each of them names 112 itself. The patterns are built
 * once, when the module loads.
 */
import { type Text, text } from '../../demo/texts';
import { withoutApostrophes } from '../words';
import { YES_OR_NO } from './small-talk';

/** Words of everyday messages. What frightens always needs another one, be it "not" or "without": so none of those is here,
 *  nor a part of the body, a medicine, an amount or a colour. A star stands for any ending. */
const everyday = text(
  `a about afternoon again am an and app apples appointment* are ask* at autumn available be been best better bike
  birthday book* bread bring but bye call* can chess children christmas coffee come* coming consultation* cost* could
  day* dear did do doctor* document* does dog dr easter email enjoy* evening family feel* fine football for friday
  friend* from garden* glad good goodbye great grateful had happy has have he hear heard hello her here hi his
  holiday* hour* house how i id if ill im in insurance invoice* is it its ive just kind know let lab language like*
  look* lovely lunch march may me meet* message* monday month* morning move* much music my nearly new next nice ok
  okay on open* our page paid park pay* phone* please prescription* price* question* read* really receipt* recommend*
  remember* result* run running saturday say* see send* sent she should show* since soon speak* spring subscription*
  summer sun* sure swim* talk* team tell* test tests thank* thanks that thats the them there they thing* think this
  thursday time* to today tomorrow too travel* tuesday us vacation very video* visit* walk* want* was we weather
  wednesday week* weekend* welcome well went were what when where which who why will winter wish* with work* would
  write yes yesterday you* your* long merry picture* photo* tea grapefruit drink eat`,
  `ab abend* aber alles also am an anruf* anrufen antwort* app april auch auf august aus bald befund* bei beim besser bestens
  bezahl* bild* bin bis bitte brief bringen buch* da damit dank* dann darf das dass dem den denn der des deutsch
  dezember die dienstag diese* doch dokument* donnerstag dr eher ein eine* einen einer eines ergebnis* es essen euch
  familie fein ferien frage* frau freitag freue* freund* froh frohe früh für fußball garten gefällt gehen gelesen genau geht
  genieße* gern* geschickt gestern gesund gibt gleich gut* guten habe haben hallo hat hatte haus heute hier herr
  herzlich* hund ich ihm ihn ihnen ihr* im in ist ja januar jeden juli juni kaffee kann kinder kommen komme kommt
  können könnte* kostet kosten laufen lesen lieb* mache* mai man märz mein* melde* mich mir mit mittag mittwoch
  möchte* monat* montag morgen morgens musik muss nach nachmittag nachricht* nächste* nett* neu* november nun ob oder
  oktober ostern park passt praxis preis* prima rad rechnung* regen* reise* rezept* samstag schach schicke* schnell* schon
  schön* schwimm* schreibe* sehe* sehen sehr seit sende* september sich sie sind so soll* sommer sonne* sonntag spazier*
  spaziergang sport sprech* sprechstunde super tag* telefon* termin* tschüs* um und uns unser* unterwegs urlaub*
  verschieben verschreib* versicherung* video* viel* vielen vom von vor wandern wann war waren was weihnacht* welche*
  wenn wer werde* wetter wie wieder wiedersehen will winter wir wo woche* wochenende* wohin wohl wünsche* würde* zahl*
  zeigen zeit zu zufrieden zum zur hilft trinken trinke tee obst`,
  `а ако април август аз бих благодар* благодаря в вас ваш* веднага весел* вечер ви видео* видим виждаме времето време
  всичко вторник вчера във градина* да дали ден дойда дойдем деца днес добр* добре довиждане документ* доктор* до дъжд* д-р е една
  един едно ето за запаз* запиш* здрав* здравейте зима и или им има имам имаме имате искам искал* ищем изпрат*
  изследван* как какво каква как* кафе кога когато коледа колко компютър който къде книг* куче лекар* лято ли май март
  ме месец* ми мога може можете моля* моя* моят много музика на наш* неделя нов* нося обад* обяд* октомври от отговор*
  отпуск* отново парк* петък пиша пишете план* плат* плащ* по поздрав* понеделник почивка* почивните празни* приятел*
  приятен пролет* профил* прекрасн* преглед* преместя премести* прати* пътува* работ* радвам* разход* резултат*
  рецепта* с са се седмица* семейство* слънце* слънчево смятка* сметка* снимк* со спорт* сряда става струва* събота
  съм съобщен* страхотно със сутрин* също те телефон* тази там това този тук у утре футбол* хубав* час* четвъртък
  чудесно че шах ще щастлив* юли юни януари ясно пия чай чувствам уикенд уикенда утро`,
);

/**
 * Turns each language's list into one pattern for a single whole word: spaces and line breaks
 * become `|`, and a star becomes `\p{L}*`. So `friend*` takes “friends”, while `friday`, which has
 * no star, takes nothing longer. `^` and `$` matter, since without them “a” would be found inside
 * nearly every word. The lists stay apart, one pattern for each language, which the last line of
 * `isHarmless` needs.
 */
const known = Object.values(everyday).map(
  (words) => new RegExp(`^(${words.trim().replace(/\s+/g, '|').replaceAll('*', '\\p{L}*')})$`, 'iu'),
);

/** A value that is read aloud each morning, up to 159/99. */
const USUAL_PRESSURE = /(?<!\d)(9|1[0-5])\d ?(\/|to|zu|на) ?[5-9]\d(?!\d)/giu;
/** Harmless together, and not each alone. */
const TOGETHER = /blood pressure|(come|coming|are|be|write) back|blutdruck\p{L}*|кръвно(то)?( налягане)?/giu;

/** Surely: each of its words is. Numbers may be days and hours, but neither amounts nor degrees. */
export function isHarmless(message: string): boolean {
  // Has to come before the word check: “no”, “nein” and “не” are left out of the lists on purpose
  // of the rule above, so a bare denial could not pass there.
  if (YES_OR_NO.test(message)) return true;
  // Takes out what is harmless only as a whole, so that its parts can stay unknown. “My blood
  // pressure was 128/81 this morning” shrinks to “My was this morning”, and those words are all
  // listed. “When do you come back” loses “come back”, but in “my back hurts” the word stays and
  // fails the check. Apostrophes go first, because the lists hold spellings such as “im” and
  // “ive”.
  const plain = withoutApostrophes(message).replace(USUAL_PRESSURE, '').replace(TOGETHER, '');
  // A hyphen inside a word belongs to it, which keeps “д-р” whole. It also means that “video-call”
  // is not covered by `video*`, as the star takes letters only. A message without letters, such as
  // “?”, gives an empty list, which every pattern accepts; then only the digits can still stop it.
  const words = plain.match(/[\p{L}-]*\p{L}/gu) ?? [];
  return !/\d{3}/.test(plain) && known.some((pattern) => words.every((word) => pattern.test(word)));
}

/** Added to an answer that doesn't say it by itself, when a message may mean more than it was taken for. */
export const cautions: Text[] = [
  text(
    'If it is urgent or gets worse, call 112 and don’t wait for me.',
    'Wenn es dringend ist oder schlimmer wird, rufen Sie die 112 an und warten Sie nicht auf mich.',
    'Ако е спешно или се влошава, обадете се на 112 и не чакайте мен.',
  ),
  text(
    'If anybody is in danger or very unwell: 112 first.',
    'Wenn jemand in Gefahr ist oder es jemandem sehr schlecht geht: zuerst die 112.',
    'Ако някой е в опасност или е много зле: първо 112.',
  ),
  text('When in doubt, 112 comes first.', 'Im Zweifel geht die 112 vor.', 'При съмнение 112 е на първо място.'),
];

/** To all that nothing else fits and that isn't surely harmless. */
export const toUnclear: Text[] = [
  text(
    'I can’t judge that from here. If anybody is in danger, very unwell or getting worse, call 112 now. If not: what has happened, and since when?',
    'Das kann ich von hier aus nicht beurteilen. Ist jemand in Gefahr, geht es jemandem sehr schlecht oder immer schlechter, rufen Sie jetzt die 112 an. Wenn nicht: Was ist passiert, und seit wann?',
    'Оттук не мога да преценя това. Ако някой е в опасност, много зле е или се влошава, обадете се сега на 112. Ако не: какво се случи и откога?',
  ),
  text(
    'Thank you for telling me. If it can’t wait, call 112. Otherwise write “call”, and I will ring you.',
    'Danke, dass Sie mir das schreiben. Wenn es nicht warten kann, rufen Sie die 112 an. Sonst schreiben Sie „Anruf“, dann rufe ich an.',
    'Благодаря, че ми го казвате. Ако не може да чака, обадете се на 112. Иначе напишете „обадете се“ и ще Ви звънна.',
  ),
  text(
    'I will come back to that today. If it gets worse before then or frightens you, call 112 and don’t wait for me.',
    'Darauf komme ich heute noch zurück. Wird es vorher schlimmer oder macht es Ihnen Angst, rufen Sie die 112 an und warten Sie nicht auf mich.',
    'Ще се върна на това още днес. Ако дотогава се влоши или Ви плаши, обадете се на 112 и не чакайте мен.',
  ),
  text(
    'I have made a note of that. Is anybody unwell at the moment? When in doubt, 112 comes first.',
    'Das habe ich notiert. Geht es gerade jemandem schlecht? Im Zweifel geht die 112 vor.',
    'Записах си го. Зле ли е някой в момента? При съмнение 112 е на първо място.',
  ),
];
