/*
 * Puts the facts about the patient and the measured values on paper as two tables, followed by a
 * note that explains the red rows. Each call on the paper adds to the same document, so the order
 * of the calls is the order on the page, and `save` comes last.
 */
import { text } from '../texts';
import type { OnPaper } from './on-paper';
import { PdfPaper } from './pdf-paper';

const TITLE = text('Laboratory report', 'Laborbefund', 'Лабораторни резултати');
const LABORATORY = text('City Laboratory', 'Stadtlabor', 'Градска лаборатория');

/** Draws a laboratory report with everything that was measured on its day. */
export async function bloodTest(facts: OnPaper): Promise<Buffer> {
  const { say } = facts;
  const paper = await PdfPaper.begin(TITLE, facts, LABORATORY);
  paper.table(
    [
      [say(text('Patient', 'Patientin', 'Пациентка')), facts.name],
      [say(text('Date of birth', 'Geburtsdatum', 'Дата на раждане')), facts.birthday],
      [
        say(text('Blood sample', 'Blutentnahme', 'Взета кръв')),
        `${facts.before()}, ${say(text('fasting', 'nüchtern', 'на гладно'))}`,
      ],
      [say(text('Requested by', 'Angefordert von', 'Изпратена от')), facts.doctor('WEBER')],
    ],
    [0, 130],
  );
  const head = [
    text('Test', 'Test', 'Показател'),
    text('Result', 'Ergebnis', 'Резултат'),
    text('Reference', 'Referenz', 'Референтни граници'),
  ];
  const values = facts.labValues;
  const rows = values.map(({ name, value, range }) => [name, value, range]);
  // Row 0 is the heading, so row 3 belongs to `values[2]`. For the heading, `values[-1]` is
  // undefined, which `Boolean` turns into false, so it's never marked.
  paper.table([head.map(say), ...rows], [0, 230, 340], (row) => Boolean(values[row - 1]?.isOutside));
  paper.write(
    text(
      'Values in red are outside the reference range. Please discuss them with your doctor.',
      'Rote Werte liegen außerhalb des Referenzbereichs. Bitte besprechen Sie sie mit Ihrer Ärztin oder Ihrem Arzt.',
      'Стойностите в червено са извън референтните граници. Моля, обсъдете ги с Вашия лекар.',
    ),
  );
  return paper.save();
}
