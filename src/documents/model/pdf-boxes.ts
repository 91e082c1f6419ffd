/** Boxes on the pages of a PDF, one list for each page. */
export interface PdfBoxes {
  /** boxes that the patient has placed */
  elementsEdit?: PdfElement[][];
  /** boxes of a document that was prepared for the patient to sign */
  elementsFill?: PdfElement[][];
  /** true if the document was prepared for the patient to sign */
  forPatient?: boolean;
  waitingSign?: boolean;
}

/** Position and size in whole pixels of the page at 100 % zoom. */
interface Box {
  width: number;
  height: number;
  left: number;
  top: number;
}

export type PdfElement =
  | (Box & { type: 'text'; fontSize: number; text: string })
  | (Box & { type: 'signature'; viewBox: string; signature: Stroke[] });

/** points of one pen stroke, rounded to 0.1 */
export type Stroke = [x: number, y: number][];
