/*
 * Draws a vaccination card in the language of `facts` and returns it as a photograph in JPEG
 * format. The dates depend on the date in `facts`. The rows are turned into columns, since
 * `photograph` places blocks of text and knows no tables.
 */
import { type Text, text } from '../texts';
import type { OnPaper } from './on-paper';
import { escaped, photograph } from './photograph';

export const CARD = { width: 1200, height: 900 };

const heads = [
  text('Vaccine', 'Impfstoff', 'Ваксина'),
  text('Date', 'Datum', 'Дата'),
  text('Batch', 'Charge', 'Партида'),
  text('Doctor', 'Arzt', 'Лекар'),
];

export function vaccinationCard(facts: OnPaper): Promise<Buffer> {
  const { say } = facts;
  const doctor = facts.doctor('PETROV');
  // Months count from 0 in the dates below: `year - 7, 3, 12` is 12 April, seven years before the
  // year of the card.
  const year = new Date(facts.date).getFullYear();
  const rows = [
    [
      text('Tetanus, diphtheria', 'Tetanus, Diphtherie', 'Тетанус, дифтерия'),
      facts.day(new Date(year - 7, 3, 12)),
      'TD4411',
    ],
    [text('Influenza', 'Grippe', 'Грип'), facts.day(new Date(year - 1, 9, 3)), 'FL2390'],
    [text('Shingles', 'Gürtelrose', 'Херпес зостер'), facts.before(), 'SH0087'],
  ].map(([name, ...row]) => [say(name as Text), ...row, doctor]);
  // Each column is a single text with blank lines between its entries. The rows stay level only
  // while each entry fits on one line and the columns share one size.
  const columns = heads.map((head, column) => ({
    markup: [`<b>${say(head)}</b>`, ...rows.map((row) => (column ? `<i>${row[column]}</i>` : row[column]))].join(
      '\n\n',
    ),
    left: [60, 360, 630, 790][column]!,
    top: 250,
    size: 26,
    color: column ? '#1f3b8c' : '#222',
  }));
  return photograph({
    ...CARD,
    paper: '#fdf6df',
    desk: '#8a7566',
    slant: -2,
    content: [
      {
        markup: `<b>${say(text('VACCINATION CARD', 'IMPFAUSWEIS', 'ВАКСИНАЦИОНЕН КАРТОН'))}</b>`,
        left: 60,
        top: 60,
        size: 32,
        color: '#1d5b94',
      },
      {
        markup: `${say(text('Name', 'Name', 'Име'))}: <i>${escaped(facts.name)}</i>, ${facts.birthday}`,
        left: 60,
        top: 150,
        size: 26,
      },
      ...columns,
    ],
  });
}
