import '../../src/documents/pdf-frame/file/with-resolvers';
import { getDocument, OPS } from 'pdfjs-dist/legacy/build/pdf.mjs';

interface Place {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

interface ReadPage {
  /** where each text begins, from the upper left */
  texts: Record<string, { left: number; top: number }>;
  /** where the picture of the page has the blue of a pen, inside `place` */
  inkIn(place: Place): Place;
}

interface Picture {
  width: number;
  height: number;
  data: Uint8Array;
}

/** Reads a PDF whose pages are pictures with text over them. */
export async function readPdf(data: Uint8Array): Promise<ReadPage[]> {
  const document = await getDocument({ data, verbosity: 0 }).promise;
  const pages: ReadPage[] = [];
  for (let number = 1; number <= document.numPages; number++) {
    const page = await document.getPage(number);
    const { height } = page.getViewport({ scale: 1 });
    const { items } = await page.getTextContent();
    const texts = Object.fromEntries(
      items.flatMap((item) =>
        'str' in item ? [[item.str, { left: item.transform[4], top: height - item.transform[5] }]] : [],
      ),
    );
    const { fnArray, argsArray } = await page.getOperatorList();
    const [name] = argsArray[fnArray.indexOf(OPS.paintImageXObject)] ?? [];
    const picture = name && (await new Promise<Picture>((resolve) => page.objs.get(name, resolve)));
    pages.push({ texts, inkIn: (place) => findInk(picture, picture.height / height, place) });
  }
  return pages;
}

function findInk({ width, data }: Picture, scale: number, place: Place): Place {
  const found = { left: Number.POSITIVE_INFINITY, top: Number.POSITIVE_INFINITY, right: 0, bottom: 0 };
  const bytes = data.length % (width * 4) === 0 && data.length % (width * 3) !== 0 ? 4 : 3;
  for (let y = Math.ceil(place.top * scale); y < place.bottom * scale; y++)
    for (let x = Math.ceil(place.left * scale); x < place.right * scale; x++) {
      const at = (y * width + x) * bytes;
      if (data[at + 2]! - data[at]! < 50) continue;
      found.left = Math.min(found.left, x / scale);
      found.right = Math.max(found.right, x / scale);
      found.top = Math.min(found.top, y / scale);
      found.bottom = Math.max(found.bottom, y / scale);
    }
  return found;
}
