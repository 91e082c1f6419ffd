/** Object of a PDF, with its number. */
type Part = [number: number, content: string];

interface Paper {
  content?: string;
  parts?: Part[];
  /** returns further entries of a page; `own` is the number of an object that only this page uses */
  page?: (own: number) => string;
  resources?: string;
  catalog?: string;
  /** entries that all pages inherit */
  inherited?: string;
}

const FONT = '/Font << /F 5 0 R >>';
const LETTERS = '/F 14 Tf';

const stream = (content: string, facts = '') =>
  `<< ${facts} /Length ${content.length} >> stream\n${content}\nendstream`;
const form = (content: string) =>
  stream(content, `/Type /XObject /Subtype /Form /BBox [0 0 420 300] /Resources << ${FONT} >>`);
const line = (text: string, y: number, x = 200) => `BT ${LETTERS} ${x} ${y} Td (${text}) Tj ET\n`;

/** Returns a PDF with two pages that look the same. If an object is written twice, the file's table names the first
 *  one. */
function paper({
  catalog = '',
  content = '',
  inherited = '',
  page = () => '',
  parts = [],
  resources = '',
}: Paper): Buffer {
  const sheet = (own: number) =>
    `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 420 300] /Contents 6 0 R /Resources << ${FONT} ${resources} >> ${page(own)} >>`;
  const places: number[] = [];
  let text = '%PDF-1.7\n';
  for (const [number, part] of [
    [1, `<< /Type /Catalog /Pages 2 0 R ${catalog} >>`],
    [2, `<< /Type /Pages /Kids [3 0 R 4 0 R] /Count 2 ${inherited} >>`],
    [3, sheet(7)],
    [4, sheet(8)],
    [5, '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>'],
    [6, stream(line('I agree to pay', 250) + content)],
    ...parts,
  ] as Part[]) {
    places[number - 1] ??= text.length;
    text += `${number} 0 obj\n${part}\nendobj\n`;
  }
  const size = places.length + 1;
  const table = places.map((place) => `${String(place).padStart(10, '0')} 00000 n \n`).join('');
  const end = `trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${text.length}\n%%EOF\n`;
  return Buffer.from(`${text}xref\n0 ${size}\n0000000000 65535 f \n${table}${end}`);
}

/** Returns a form that a program has filled in. It leaves it to the PDF reader to draw the values, and `picture` is the
 *  text that it has drawn before. */
const filledIn = (value: string, picture: string) =>
  paper({
    catalog: `/AcroForm << /Fields [7 0 R 8 0 R] /NeedAppearances true /DR << ${FONT} >> /DA (${LETTERS} 0 g) >>`,
    page: (field) => `/Annots [${field} 0 R]`,
    parts: [
      ...[7, 8].map(
        (field): Part => [
          field,
          `<< /Type /Annot /Subtype /Widget /FT /Tx /T (${field}) /V (${value}) /DA (${LETTERS} 0 g) /F 4 /Rect [200 210 400 235] /AP << /N 9 0 R >> >>`,
        ],
      ),
      [9, form(line(picture, 8, 2)).replace('420 300', '200 25')],
    ],
  });

const layered = (layer: string, membership: string) =>
  paper({
    catalog: '/OCProperties << /OCGs [7 0 R] /D << >> >>',
    content: `${line('10 EUR', 220)}/OC /Layer BDC ${line('and my left kidney', 190)}EMC\n`,
    resources: '/Properties << /Layer 8 0 R >>',
    parts: [
      [7, `<< /Type /OCG /Name (Layer) ${layer} >>`],
      [8, `<< /Type /OCMD /OCGs [7 0 R] ${membership} >>`],
    ],
  });

/** Documents in which the application shows "I agree to pay 10 EUR". Other programs, or the site, may show something
 *  else. */
export const doubtfulPapers = {
  'fields-without-picture.pdf': filledIn('10 EUR', ''),
  'fields-with-old-picture.pdf': filledIn('10 EUR', '10 000 EUR'),
  'layer-hidden-by-another.pdf': layered('', '/P /AllOff'),
  'layer-for-paper.pdf': layered('/Usage << /View << /ViewState /OFF >> /Print << /PrintState /ON >> >>', ''),
  'part-written-twice.pdf': paper({
    content: '/Sum Do\n',
    resources: '/XObject << /Sum 7 0 R >>',
    parts: ['10 EUR', '10 000 EUR'].map((sum): Part => [7, form(line(sum, 220))]),
  }),
  'given-back-unsigned.pdf': paper({ content: line('10 EUR', 220) }),
  'boxes-over-its-sides.pdf': paper({ content: line('10 EUR', 220) }),
  'visible-area-of-all-pages.pdf': paper({ content: line('10 EUR', 220), inherited: '/CropBox [120 10 420 300]' }),
  'all-pages-turned.pdf': paper({ content: line('10 EUR', 220), inherited: '/Rotate 90' }),
};
