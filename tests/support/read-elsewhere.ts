import { PDFiumLibrary } from '@hyzyla/pdfium';

type Picture = Pick<ImageData, 'data' | 'height' | 'width'>;

/** The pages of a PDF as a reader shows them that has nothing in common with the application's. */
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
