/*
 * Produces one page of a hospital letter as a picture that looks photographed. `pagesOf` collects
 * the content of all pages from the patient's facts, and `dischargeLetter` picks one page, turns
 * its parts into markup and hands that to `photograph` with the colours and the tilt of the sheet.
 * Laboratory values and medicines come from the same facts as the rest, so they aren't repeated
 * here as fixed words.
 */
import { type Text, text } from '../texts';
import { hospital, type OnPaper } from './on-paper';
import { escaped, photograph } from './photograph';

/**
 * Size of the picture. The main text starts at 70 and is 690 wide, so it ends at 760 and leaves
 * 140 free on the right; a narrower letter needs a smaller text width too.
 */
export const LETTER = { width: 900, height: 1260 };
const BLUE = '#1d4f7a';
const LEFT = 70;

const history = text(
  'The patient slipped in her garden and fell on her right knee and her head. She was dizzy for a few minutes and did not lose consciousness. She stayed with us overnight to be watched.',
  'Die Patientin rutschte in ihrem Garten aus und fiel auf das rechte Knie und den Kopf. Ihr war einige Minuten schwindlig, bewusstlos war sie nicht. Zur Beobachtung blieb sie über Nacht bei uns.',
  'Пациентката се подхлъзна в градината си и падна на дясното коляно и главата. Няколко минути беше замаяна, без загуба на съзнание. Остана при нас една нощ за наблюдение.',
);

const condition = text(
  'No headache, no nausea, a quiet night. She walks safely; the knee is slightly swollen and hurts on the stairs.',
  'Keine Kopfschmerzen, keine Übelkeit, eine ruhige Nacht. Sie geht sicher; das Knie ist leicht geschwollen und schmerzt auf der Treppe.',
  'Без главоболие и гадене, спокойна нощ. Ходи сигурно; коляното е леко подуто и боли по стълбите.',
);

/**
 * The line breaks survive into the markup and keep each step on its own line, so every translation
 * needs them.
 */
const advice = text(
  '1. Spare and cool the knee for three days.\n2. Wear a knee support. Paracetamol for one week at most.\n3. If it still hurts on the stairs, see an orthopaedist with the X-ray.',
  '1. Schonen und kühlen Sie das Knie drei Tage lang.\n2. Tragen Sie eine Bandage. Paracetamol höchstens eine Woche lang.\n3. Schmerzt es auf der Treppe weiter, zeigen Sie das Röntgenbild in der Orthopädie.',
  '1. Щадете и охлаждайте коляното три дни.\n2. Носете наколенка. Парацетамол най-много една седмица.\n3. Ако още боли по стълбите, покажете рентгеновата снимка на ортопед.',
);

const warning = text(
  'Please come back at once if you have a strong headache, if you vomit or if you feel confused.',
  'Bitte kommen Sie sofort wieder bei starken Kopfschmerzen, Erbrechen oder Verwirrtheit.',
  'Елате веднага при силно главоболие, повръщане или обърканост.',
);

/**
 * The heading is still in all languages and is translated when the page is drawn. The words are
 * already in the reader's language, because many are put together from translated pieces and
 * facts.
 */
type Part = [heading: Text, words: string];

/** Returns the content of each page. */
function pagesOf(facts: OnPaper): Part[][] {
  const { say } = facts;
  return [
    [
      [
        text('Patient', 'Patientin', 'Пациентка'),
        `${facts.name}, ${say(text('born', 'geboren am', 'родена на'))} ${facts.birthday}`,
      ],
      [text('Stay', 'Aufenthalt', 'Престой'), `${facts.before(1)} – ${facts.before()}`],
      [
        text('Diagnoses', 'Diagnosen', 'Диагнози'),
        say(
          text(
            'Bruised right knee (S80.0)\nMild concussion (S06.0)',
            'Prellung des rechten Knies (S80.0)\nLeichte Gehirnerschütterung (S06.0)',
            'Контузия на дясното коляно (S80.0)\nЛеко мозъчно сътресение (S06.0)',
          ),
        ),
      ],
      [text('What happened', 'Was geschehen ist', 'Какво се случи'), say(history)],
      [text('Condition at discharge', 'Zustand bei der Entlassung', 'Състояние при изписването'), say(condition)],
    ],
    [
      [
        text('X-ray, right knee', 'Röntgen, rechtes Knie', 'Рентген, дясно коляно'),
        say(
          text(
            'No fracture. A little fluid in the joint.',
            'Kein Bruch. Wenig Flüssigkeit im Gelenk.',
            'Без счупване. Малко течност в ставата.',
          ),
        ),
      ],
      [
        text('Head scan (CT)', 'Schädel-CT', 'Скенер на главата'),
        say(text('No bleeding, no fracture.', 'Keine Blutung, kein Bruch.', 'Без кръвоизлив и счупване.')),
      ],
      [
        text('Blood', 'Blut', 'Кръв'),
        facts.labValues.map(({ name, value, range }) => `${name}: ${value} (${range})`).join('\n'),
      ],
    ],
    [
      [
        text('Medicines from now on', 'Medikamente ab jetzt', 'Лекарства оттук нататък'),
        facts.medicines.map(([name, hours]) => `${name}: ${hours}`).join('\n'),
      ],
      [text('What comes next', 'Wie es weitergeht', 'Какво следва'), say(advice)],
      [text('Important', 'Wichtig', 'Важно'), say(warning)],
      [
        text('Accident surgery', 'Unfallchirurgie', 'Травматология'),
        say(text('Dr. Thomas Reed', 'Dr. Thomas Reed', 'Д-р Томас Рийд')),
      ],
    ],
  ];
}

/** Draws a page of the letter after a night in hospital, as a photograph that the patient has taken. */
export function dischargeLetter(facts: OnPaper, page: number): Promise<Buffer> {
  const { say } = facts;
  // All pages are built even though one is drawn, because the page number also shows their count:
  // page 0 is labelled `1 / 3`.
  const pages = pagesOf(facts);
  // `page` counts from 0 and must be below 3; for any other number there are no parts, and `map`
  // throws. The words are escaped because they contain outside values: a range such as `< 5` would
  // otherwise be read as the start of a tag. Headings aren't escaped, so they must not contain `<`
  // or `&`.
  const parts = pages[page]!.map(([heading, words]) => `<b>${say(heading)}</b>\n${escaped(words)}`);
  const title = say(text('Discharge letter', 'Entlassungsbrief', 'Епикриза'));
  // The tilt is chosen by page, 0.7 for the first and -0.9 for the second, so a page looks the
  // same each time but differs from its neighbours. A fourth page in `pagesOf` would need a fourth
  // number in this list.
  return photograph({
    ...LETTER,
    paper: '#fbfbf7',
    desk: '#b9b4aa',
    slant: [0.7, -0.9, 0.4][page]!,
    content: [
      { markup: `<b>${say(hospital)}</b>`, left: LEFT, top: 70, color: BLUE },
      { markup: `${page + 1} / ${pages.length}`, left: 700, top: 70, color: BLUE },
      { markup: `<b>${title}</b>`, left: LEFT, top: 130, size: 32 },
      { markup: parts.join('\n\n'), left: LEFT, top: 210, width: 690, size: 24 },
    ],
  });
}
