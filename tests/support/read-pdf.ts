import '../../src/documents/pdf-frame/file/older-browsers';
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';

interface Place {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

interface ReadPage {
  /** start of each text, measured from the upper left corner of the page */
  texts: Record<string, { left: number; top: number }>;
  /** resolves with the area inside `place` that has the blue of a pen */
  inkIn(place: Place): Promise<Place>;
  /** resolves with the page as it is printed */
  print(): Promise<ImageData>;
}

interface Canvases {
  create(width: number, height: number): { canvas: HTMLCanvasElement; context: CanvasRenderingContext2D };
}

/** Number of drawn pixels for each point of the page. */
const SCALE = 4;

/** Resolves with the pages of a PDF, as its recipient sees them. */
export async function readPdf(data: Uint8Array): Promise<ReadPage[]> {
  const document = await getDocument({ data, verbosity: 0 }).promise;
  const pages: ReadPage[] = [];
  for (let number = 1; number <= document.numPages; number++) {
    const page = await document.getPage(number);
    const viewport = page.getViewport({ scale: SCALE });
    const { items } = await page.getTextContent();
    const texts = Object.fromEntries(
      items.flatMap((item) =>
        'str' in item
          ? [[item.str, { left: item.transform[4], top: viewport.height / SCALE - item.transform[5] }]]
          : [],
      ),
    );
    const draw = async (intent: 'display' | 'print') => {
      const { canvas, context } = (document.canvasFactory as Canvases).create(viewport.width, viewport.height);
      await page.render({ canvas, viewport, intent }).promise;
      return context.getImageData(0, 0, canvas.width, canvas.height);
    };
    const inkIn = async (place: Place) => findInk(await draw('display'), place);
    pages.push({ texts, inkIn, print: () => draw('print') });
  }
  return pages;
}

function findInk({ data, width }: ImageData, place: Place): Place {
  const found = { left: Number.POSITIVE_INFINITY, top: Number.POSITIVE_INFINITY, right: 0, bottom: 0 };
  for (let y = Math.ceil(place.top * SCALE); y < place.bottom * SCALE; y++)
    for (let x = Math.ceil(place.left * SCALE); x < place.right * SCALE; x++) {
      const at = (y * width + x) * 4;
      if (data[at + 2]! - data[at]! < 50) continue;
      found.left = Math.min(found.left, x / SCALE);
      found.right = Math.max(found.right, x / SCALE);
      found.top = Math.min(found.top, y / SCALE);
      found.bottom = Math.max(found.bottom, y / SCALE);
    }
  return found;
}
