/*
 * Draws two English PDFs in memory: a consent form of two pages to fill in, and a long report full
 * of small print. Both start with `newDocument` and get their pages from `addPage`, which draws
 * letterhead, title and footer. The rest is placed by coordinates that count from the lower left
 * corner. `consentFields` repeats the positions of the form, measured from the top, so form and
 * fields must change together. Importing the module waits until both files are made.
 */
import { PDFDocument, type PDFFont, type PDFPage, rgb, StandardFonts } from 'pdf-lib';
import type { PdfElement } from '../../src/documents/model/pdf-boxes';

const A4: [number, number] = [595, 842];
const LEFT = 60;
const TEAL = rgb(0, 0.45, 0.39);
const GREY = rgb(0.4, 0.4, 0.44);

interface Fonts {
  plain: PDFFont;
  bold: PDFFont;
}

async function newDocument(title: string): Promise<{ document: PDFDocument; fonts: Fonts }> {
  const document = await PDFDocument.create();
  document.setTitle(title);
  // PDF readers bring these fonts along, so no font file is needed. They have no Cyrillic letters,
  // and `drawText` throws on such text.
  const fonts = {
    plain: await document.embedFont(StandardFonts.Helvetica),
    bold: await document.embedFont(StandardFonts.HelveticaBold),
  };
  return { document, fonts };
}

function addPage(document: PDFDocument, { plain, bold }: Fonts, title: string, footer: string): PDFPage {
  const page = document.addPage(A4);
  page.drawRectangle({ x: LEFT, y: 776, width: 24, height: 24, color: TEAL });
  page.drawText('Riverside Clinic', { x: LEFT + 34, y: 782, size: 14, font: bold, color: TEAL });
  page.drawText(title, { x: LEFT, y: 728, size: 22, font: bold });
  page.drawText(footer, { x: LEFT, y: 40, size: 9, font: plain, color: GREY });
  return page;
}

const CONSENT = `I have been told what the examination is for, how it is done and which risks it has. My questions have
been answered. I know that I can take back my consent at any time before the examination begins, and that I don't have
to give reasons. I agree that the pictures are stored with my medical records and shown to the specialists who treat me.`;

const FINE_PRINT = `Please tell us beforehand if you wear a pacemaker or an insulin pump, if you are pregnant, or if you
have ever reacted badly to a contrast agent. Do not eat for four hours before the appointment; water is allowed.`;

/** A form of two pages that waits for the patient. */
async function consentForm(): Promise<Uint8Array> {
  const { document, fonts } = await newDocument('Consent to an examination');
  // The line breaks in the long texts would be kept in the drawing, so they become spaces, and
  // `maxWidth` wraps the text between 60 and 535.
  const write = (page: PDFPage, text: string, y: number, size = 12) =>
    page.drawText(text.replaceAll('\n', ' '), {
      x: LEFT,
      y,
      size,
      font: fonts.plain,
      maxWidth: 475,
      lineHeight: size * 1.5,
    });
  const line = (page: PDFPage, label: string, y: number) => {
    page.drawText(label, { x: LEFT, y, size: 11, font: fonts.plain, color: GREY });
    page.drawLine({ start: { x: 200, y: y - 4 }, end: { x: 535, y: y - 4 }, thickness: 0.5, color: GREY });
  };

  const first = addPage(document, fonts, 'Consent to an examination', 'Page 1 of 2');
  line(first, 'Full name', 680);
  line(first, 'Date of birth', 645);
  line(first, 'Known allergies', 610);
  // At size 12 a line takes 18 points, so five lines fit before the fine print begins at 470.
  write(first, CONSENT, 560);
  write(first, FINE_PRINT, 470, 8);

  const second = addPage(document, fonts, 'Signature', 'Page 2 of 2');
  line(second, 'Place and date', 680);
  write(second, 'Signature of the patient', 640, 11);
  second.drawRectangle({ x: LEFT, y: 500, width: 300, height: 120, borderColor: GREY, borderWidth: 0.5 });
  return document.save();
}

/**
 * `top` counts from the upper edge of the page. A field at 146 ends at 146 + 18 = 164, which is
 * 842 − 164 = 678 from below, just above the line drawn at 680 − 4 = 676. In the same way, the
 * signature ends at 222 + 120 = 342, which is the lower edge of the rectangle at 500.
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

/** Where the form wants answers, page by page. */
export const consentFields: PdfElement[][] = [
  [field(146), field(181), field(216)],
  [field(146), { type: 'signature', width: 300, height: 120, left: LEFT, top: 222, viewBox: '', signature: [] }],
];

const REPORT_PAGES = 30;

/** A long report with much small print, as hospitals send it. */
async function longReport(): Promise<Uint8Array> {
  const { document, fonts } = await newDocument('Report of a stay in hospital');
  for (let number = 1; number <= REPORT_PAGES; number++) {
    const page = addPage(document, fonts, `Day ${number}`, `Page ${number} of ${REPORT_PAGES}`);
    // The last of the 44 rows stands at 690 − 43 × 14 = 88, above the footer at 40. Its time is 43
    // × 33 = 1419 minutes, or 23:39, so a page stays within one day.
    for (let row = 0; row < 44; row++) {
      const y = 690 - row * 14;
      const minutes = row * 33;
      const time = `${String(Math.floor(minutes / 60)).padStart(2, '0')}:${String(minutes % 60).padStart(2, '0')}`;
      // The readings vary by remainders instead of chance, so they are the same at each start. The
      // pulse stays between 62 and 84; day 1 begins with 62 + 3 = 65.
      const pulse = 62 + ((row * 7 + number * 3) % 23);
      const pressure = `${112 + ((row * 5 + number) % 19)} / ${71 + ((row * 3 + number) % 12)}`;
      const columns = [
        time,
        `Pulse ${pulse}`,
        `Blood pressure ${pressure}`,
        `Temperature ${(36.4 + (row % 9) / 10).toFixed(1)} °C`,
      ];
      for (const [index, text] of columns.entries())
        page.drawText(text, { x: LEFT + index * 120, y, size: 8.5, font: index ? fonts.plain : fonts.bold });
    }
  }
  return document.save();
}

/** Made once, when the service starts. */
export const pdfDocuments = {
  'consent.pdf': Buffer.from(await consentForm()),
  'hospital-report.pdf': Buffer.from(await longReport()),
};
