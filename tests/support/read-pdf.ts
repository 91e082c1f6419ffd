import '../../src/documents/pdf-frame/file/older-browsers';
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';

interface Place {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

interface ReadPage {
  /** where each text begins, from the upper left */
  texts: Record<string, { left: number; top: number }>;
  /** where one sees the blue of a pen, inside `place` */
  inkIn(place: Place): Promise<Place>;
  /** how it looks on paper */
  print(): Promise<ImageData>;
}

interface Canvases {
  create(width: number, height: number): { canvas: HTMLCanvasElement; context: CanvasRenderingContext2D };
}

/** Pixels for each of the page's own. */
const SCALE = 4;

/** Reads a PDF as whoever receives it sees it. */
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
