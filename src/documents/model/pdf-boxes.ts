/** Boxes placed on the pages of a PDF, one list for each page. */
export interface PdfBoxes {
  elementsEdit?: PdfElement[][];
  elementsFill?: PdfElement[][];
  /** made ready for the patient: stays out of the documents list */
  forPatient?: boolean;
  waitingSign?: boolean;
}

/** Whole pixels of the page at its natural size. */
interface Box {
  width: number;
  height: number;
  left: number;
  top: number;
}

export type PdfElement =
  | (Box & { type: 'text'; fontSize: number; text: string })
  | (Box & { type: 'signature'; viewBox: string; signature: Stroke[] });

/** points of one line, rounded to 0.1 */
export type Stroke = [x: number, y: number][];
