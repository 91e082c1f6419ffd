import { pathOf, type SignatureLines, STROKE_WIDTH } from '../../../widgets/inputs/signature-lines';

const DECLARATION = '<?xml version="1.0" standalone="no"?>\r\n';
const NAMESPACES = 'xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink"';
const PEN = `stroke="#000" stroke-width="${STROKE_WIDTH}" stroke-linecap="round" stroke-linejoin="round" fill="none"`;

/** Returns a signature as the data URL of an SVG picture, or undefined if nothing was drawn. */
export function signaturePicture({ size, strokes }: SignatureLines): string | undefined {
  if (!strokes.length) return undefined;
  const paths = strokes.map((stroke) => `<path d="${pathOf(stroke)}" ${PEN}/>`);
  const picture = `<svg ${NAMESPACES} viewBox="0 0 ${size.width} ${size.height}">${paths.join('')}</svg>`;
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(DECLARATION + picture)}`;
}
