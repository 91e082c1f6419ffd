/*
 * Builds a PDF in memory, each page an A4 sheet of 44 rows in four columns, and returns its bytes
 * as a Node buffer.
 */
import { PDFDocument, StandardFonts } from '@cantoo/pdf-lib';

/** Returns a PDF with pages full of small print, as hospitals send them. */
export async function longReport(pages: number): Promise<Buffer> {
  const document = await PDFDocument.create();
  const font = await document.embedFont(StandardFonts.Helvetica);
  for (let number = 1; number <= pages; number++) {
    const page = document.addPage([595, 842]);
    // PDF heights count from the bottom, so rows descend by 14 points: row 0 lies at 740 and row
    // 43 at 138.
    for (let row = 0; row < 44; row++)
      for (const [column, text] of [
        `Page ${number}`,
        `Pulse ${60 + row}`,
        'Blood pressure 120 / 80',
        '36.6 °C',
      ].entries())
        page.drawText(text, { x: 60 + column * 120, y: 740 - row * 14, size: 8.5, font });
  }
  return Buffer.from(await document.save());
}
