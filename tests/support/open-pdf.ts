/*
 * Opens a stored image record in the page's own PDF viewer and returns the viewer's frame once its
 * first page is drawn. The record is fetched through `control` and handed into the page, where the
 * action decides between the signing call and the ordinary viewer. What either returns is kept on
 * the window as `result`, for a test to read later.
 */
import type { FrameLocator, Page } from '@playwright/test';
import type { ImageRecord } from '../../src/documents';
import type { PdfAction } from '../../src/documents/pdf/frame-contract';
import type { PdfService } from '../../src/documents/pdf/pdf-service';
import type { Control } from './control';
import { expect } from './fixtures';

export interface Home {
  vemo: { client: { pdfService: PdfService }; navigate(address: string): void };
  /** result that the viewer has returned */
  result?: unknown;
}

/** Opens a demo document in the PDF viewer, as the application's screens do. */
export async function openPdf(page: Page, control: Control, name: string, action: PdfAction): Promise<FrameLocator> {
  const records = (await control.records('image')) as unknown as ImageRecord[];
  const record = records.find(({ images }) => images[0]!.name === name)!;
  // The application creates this service while it starts, and the next step would fail without it.
  await page.waitForFunction(() => (window as unknown as Home).vemo?.client?.pdfService);
  await page.evaluate(
    ([document, how]) => {
      const home = window as unknown as Home;
      const take = (result: unknown) => {
        // A copy through JSON holds plain data only and stays as it was if the viewer changes its
        // object later.
        home.result = JSON.parse(JSON.stringify(result));
      };
      const { pdfService } = home.vemo.client;
      if (how === 'sign') return pdfService.openSignDocument(document, take);
      pdfService
        .createPdfViewer()
        .loadFile(document, how)
        .bind('editPdfDone', ({ image }) => {
          take(image);
          home.vemo.navigate('#:back');
        });
    },
    [record, action] as const,
  );
  const frame = page.frameLocator('#pdf-iframe iframe');
  await expect(frame.locator('[data-page="0"] canvas')).toBeVisible();
  return frame;
}
