import { PDFiumLibrary } from '@hyzyla/pdfium';

type Picture = Pick<ImageData, 'data' | 'height' | 'width'>;

/** Draws the pages of a PDF with a library that has nothing in common with the application's. */
export async function readElsewhere(data: Uint8Array): Promise<Picture[]> {
  const reader = await PDFiumLibrary.init();
  const document = await reader.loadDocument(data);
  const pages: Picture[] = [];
  for (const page of document.pages())
    pages.push((await page.render({ scale: 2, render: 'bitmap', renderFormFields: true })) as never);
  document.destroy();
  reader.destroy();
  return pages;
}
