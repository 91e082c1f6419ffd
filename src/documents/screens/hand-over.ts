import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { stored } from '../../shell/storage/keys';
import type { ImageRecord } from '../model/image-record';

/** The desktop edition's page is known by the same mark as this one. */
export const getImageWebLocation = (address = location.href): string =>
  address.split(/[?&#]/).includes('desktop=1') ? '/image?desktop=1' : '/image';

/** Its script reads them as text, whatever they hold. */
const literal = (text: string): string =>
  JSON.stringify(text).replaceAll('\u2028', '\\u2028').replaceAll('\u2029', '\\u2029');

/** milliseconds after which no page comes for what was left for it */
const PATIENCE = 60_000;
let cleaning: ReturnType<typeof setTimeout>;

/** The browser may have refused the window, and the key mustn't stay where every page of the site can read it. */
function leaveNothingBehind(): void {
  clearTimeout(cleaning);
  cleaning = setTimeout(() => {
    stored.currentImageData.remove();
    stored.currentUserPrivateKey.remove();
  }, PATIENCE);
}

/** Opens the page for medical pictures with this document. It knows nothing of the application, so it also gets the key
 *  for the files. */
export function handOverToViewer(
  { nativeShell, page, user }: Pick<Services, 'nativeShell' | 'page' | 'user'>,
  record: ImageRecord,
): void {
  const privateKey = user.getUserPrivateKey() ?? '';
  if (!page.isNativeShell) {
    stored.currentImageData.write(record);
    stored.currentUserPrivateKey.write(privateKey);
    nativeShell.openWindow(getImageWebLocation(), '_blank', 'noopener');
    leaveNothingBehind();
    return;
  }
  nativeShell.hideStatusBar();
  const viewer = nativeShell.openPage(`image.${texts._language}.html`);
  let isReady = false;
  viewer?.addEventListener('loadstop', () => {
    if (isReady) return;
    isReady = true;
    const values = [JSON.stringify(record), stored.vemoraUrl.read(), stored.sessionCookie.read(), privateKey];
    viewer.executeScript({ code: `prepareData(${values.map((value) => literal(value ?? '')).join()})` });
  });
  viewer?.addEventListener('exit', () => nativeShell.showStatusBar());
}
