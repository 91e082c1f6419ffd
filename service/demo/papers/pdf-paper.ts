/*
 * Writes a letter as a PDF from top to bottom. PDF coordinates begin at the lower left corner, so
 * `#y`, the upper edge of the free space, falls with each line. Headings, paragraphs and table
 * rows first ask `#need` for room, which turns to a new page if the rest is too short. A paper is
 * created by `begin`, since embedding the fonts is asynchronous. `save` must come last and only
 * once, because it draws the page numbers with the total.
 */
import { breakTextIntoLines, PDFDocument, type PDFFont, type PDFPage, rgb } from '@cantoo/pdf-lib';
import { type Text, text } from '../texts';
import { bold, regular } from './fonts';
import { hospital, type OnPaper } from './on-paper';
import { fontkit } from './read-font';

const A4: [number, number] = [595, 842];
export const LEFT = 60;
const RIGHT = 535;
const BOTTOM = 80;
const TEAL = rgb(0, 0.45, 0.39);
const RED = rgb(0.75, 0.1, 0.1);
export const GREY = rgb(0.4, 0.4, 0.44);

/** PDF letter of a hospital or laboratory, which is written from top to bottom on as many pages as needed. */
export class PdfPaper {
  page!: PDFPage;
  #y = 0;

  private constructor(
    readonly document: PDFDocument,
    readonly plain: PDFFont,
    readonly bold: PDFFont,
    readonly facts: OnPaper,
  ) {}

  static async begin(title: Text, facts: OnPaper, sender = hospital): Promise<PdfPaper> {
    const document = await PDFDocument.create();
    document.setTitle(facts.say(title));
    // Must come before `embedFont`, which can read the bytes of a font file only with a registered
    // reader.
    document.registerFontkit(fontkit as never);
    const paper = new PdfPaper(document, await document.embedFont(regular), await document.embedFont(bold), facts);
    paper.newPage();
    paper.page.drawRectangle({ x: LEFT, y: 776, width: 24, height: 24, color: TEAL });
    paper.page.drawText(facts.say(sender), { x: LEFT + 34, y: 782, size: 14, font: paper.bold, color: TEAL });
    paper.page.drawText(facts.say(title), { x: LEFT, y: 728, size: 22, font: paper.bold });
    // Continues below the title. Later pages have no letterhead and begin at 782.
    paper.#y = 700;
    return paper;
  }

  newPage(): void {
    this.page = this.document.addPage(A4);
    this.#y = 782;
  }

  heading(words: Text): void {
    // Keeps a heading together with what follows. A heading of one line uses 14 + 21 + 5 = 40
    // points, and the remaining 20 hold a line of text (17.25) or a table row (18).
    this.#need(60);
    this.#y -= 14;
    this.#write(this.facts.say(words), { font: this.bold, size: 14, color: TEAL });
  }

  write(...words: Text[]): void {
    for (const part of words) this.#write(this.facts.say(part));
  }

  /** Draws a table. If it has more than two columns, its first row contains their names. Rows for which `isMarked`
   *  returns true are bold and red. */
  table(rows: string[][], columns: number[], isMarked: (row: number) => boolean = () => false): void {
    for (const [number, row] of rows.entries()) {
      // A fresh page holds 39 rows: 782 − 39 × 18 = 80, which is just allowed. The head isn't
      // repeated on the next page.
      this.#need(18);
      const isHead = row.length > 2 ? number === 0 : false;
      for (const [index, value] of row.entries())
        this.page.drawText(value, {
          x: LEFT + columns[index]!,
          y: this.#y - 11,
          size: 10,
          font: isHead || isMarked(number) || (row.length === 2 && !index) ? this.bold : this.plain,
          ...(isMarked(number) && { color: RED }),
        });
      this.#y -= 18;
      const [start, end] = [LEFT, RIGHT].map((x) => ({ x, y: this.#y + 2 })) as [{ x: number; y: number }, never];
      this.page.drawLine({ start, end, thickness: 0.4, color: GREY, opacity: 0.4 });
    }
    this.#y -= 14;
  }

  async save(): Promise<Buffer> {
    const pages = this.document.getPages();
    for (const [index, page] of pages.entries()) {
      const place = text(
        `Page ${index + 1} of ${pages.length}`,
        `Seite ${index + 1} von ${pages.length}`,
        `Страница ${index + 1} от ${pages.length}`,
      );
      page.drawText(`${this.facts.name}  ·  ${this.facts.say(place)}`, {
        x: LEFT,
        y: 40,
        size: 9,
        font: this.plain,
        color: GREY,
      });
    }
    return Buffer.from(await this.document.save());
  }

  #write(words: string, { font = this.plain, size = 11.5, color = rgb(0, 0, 0) } = {}): void {
    const widthOf = (part: string) => font.widthOfTextAtSize(part, size);
    for (const line of breakTextIntoLines(words, [' '], RIGHT - LEFT, widthOf)) {
      this.#need(size * 1.5);
      this.#y -= size * 1.5;
      // The baseline lies above the lower edge of the line by 0.4 of the font size, which leaves
      // room for letters such as g.
      this.page.drawText(line, { x: LEFT, y: this.#y + size * 0.4, size, font, color });
    }
    this.#y -= 5;
  }

  #need(height: number): void {
    if (this.#y - height < BOTTOM) this.newPage();
  }
}
