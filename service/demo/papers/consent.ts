/*
 * Draws an empty consent form and describes, separately, the fields that lie on top of it. The
 * drawing measures y from the bottom of the page, as PDF does, while the fields measure `top` from
 * the upper edge. Nothing links the two in code, so whoever moves a line or the box must also move
 * its field.
 */
import type { PdfElement } from '../../../src/documents/model/pdf-boxes';
import { text } from '../texts';
import type { OnPaper } from './on-paper';
import { GREY, LEFT, PdfPaper } from './pdf-paper';

const TITLE = text('Consent to an MRI scan', 'Einwilligung in eine MRT', 'Съгласие за магнитен резонанс');

const CONSENT = text(
  'I have been told what the examination is for, how it is done and which risks it has. My questions have been answered. I know that I can take back my consent at any time before the examination begins, and that I don’t have to give reasons. I agree that the pictures are stored with my medical records and shown to the specialists who treat me.',
  'Mir wurde erklärt, wozu die Untersuchung dient, wie sie abläuft und welche Risiken sie hat. Meine Fragen wurden beantwortet. Ich weiß, dass ich meine Einwilligung bis zum Beginn der Untersuchung jederzeit und ohne Angabe von Gründen widerrufen kann. Ich bin einverstanden, dass die Bilder in meiner Akte gespeichert und den behandelnden Fachleuten gezeigt werden.',
  'Обясниха ми за какво е изследването, как се прави и какви рискове има. Получих отговор на въпросите си. Знам, че мога да оттегля съгласието си по всяко време преди началото на изследването, без да посочвам причина. Съгласна съм снимките да се пазят в медицинското ми досие и да се показват на специалистите, които ме лекуват.',
);

const WARNING = text(
  'Please tell us beforehand if you wear a pacemaker or an insulin pump, if you are pregnant, or if you have ever reacted badly to a contrast agent. Do not eat for four hours before the appointment; water is allowed.',
  'Bitte sagen Sie uns vorher, wenn Sie einen Herzschrittmacher oder eine Insulinpumpe tragen, schwanger sind oder schon einmal ein Kontrastmittel nicht vertragen haben. Essen Sie vier Stunden vor dem Termin nichts; Wasser ist erlaubt.',
  'Моля, предупредете ни, ако имате пейсмейкър или инсулинова помпа, ако сте бременна или ако сте реагирали зле на контрастно вещество. Не яжте четири часа преди часа си; вода може.',
);

/** Draws a consent form with two pages, which the patient has to fill in. */
export async function consentForm(facts: OnPaper): Promise<Buffer> {
  const { say } = facts;
  const paper = await PdfPaper.begin(TITLE, facts);
  // Reads `paper.page` anew at each call, as `line` does, so both draw on the second page once
  // `newPage` has run.
  const write = (words: string, y: number, size: number) =>
    paper.page.drawText(words, { x: LEFT, y, size, font: paper.plain, maxWidth: 475, lineHeight: size * 1.5 });
  // The rule lies 4 points below the baseline of its label, so a label at 680 has its rule at 676.
  const line = (label: string, y: number) => {
    paper.page.drawText(label, { x: LEFT, y, size: 11, font: paper.plain, color: GREY });
    paper.page.drawLine({ start: { x: 200, y: y - 4 }, end: { x: 535, y: y - 4 }, thickness: 0.5, color: GREY });
  };

  line(say(text('Full name', 'Name', 'Име и фамилия')), 680);
  line(say(text('Date of birth', 'Geburtsdatum', 'Дата на раждане')), 645);
  line(say(text('Known allergies', 'Bekannte Allergien', 'Известни алергии')), 610);
  // Positions are fixed, and long words don't push the next paragraph down. A line takes 11.5 ×
  // 1.5 = 17.25 points, so about seven lines fit into the 130 points before the warning at 430.
  write(say(CONSENT), 560, 11.5);
  write(say(WARNING), 430, 11.5);

  paper.newPage();
  paper.page.drawText(say(text('Signature', 'Unterschrift', 'Подпис')), {
    x: LEFT,
    y: 728,
    size: 22,
    font: paper.bold,
  });
  line(say(text('Place and date', 'Ort und Datum', 'Място и дата')), 680);
  write(say(text('Signature of the patient', 'Unterschrift der Patientin', 'Подпис на пациентката')), 640, 11);
  // `y` is the lower edge, so the box reaches from 500 to 620. On an A4 page, 842 points high, its
  // upper edge is 222 from the top, which is the `top` of the signature field.
  paper.page.drawRectangle({ x: LEFT, y: 500, width: 300, height: 120, borderColor: GREY, borderWidth: 0.5 });
  return paper.save();
}

/**
 * Fits a rule drawn by `line`: it begins 3 points after the rule's start at 200 and ends at 533,
 * just before 535. The tops 146, 181 and 216 are 35 apart, like the labels at 680, 645 and 610.
 */
const field = (top: number): PdfElement => ({
  type: 'text',
  width: 330,
  height: 18,
  left: 203,
  top,
  fontSize: 16,
  text: '',
});

/** Fields that the patient has to fill in, by page. */
export const consentFields: PdfElement[][] = [
  [field(146), field(181), field(216)],
  [field(146), { type: 'signature', width: 300, height: 120, left: LEFT, top: 222, viewBox: '', signature: [] }],
];
