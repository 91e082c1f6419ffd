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

const originOf = (address: string): string => new URL(address, location.href).origin;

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

/** Where the phone's in-app browser finds the viewer page. The origins that Android and iOS give the application's own files
 *  are out of its reach, and the site has the same page. */
function viewerAddress({ nativeShell, site }: Pick<Services, 'nativeShell' | 'site'>): string {
  const page = `image.${texts._language}.html`;
  const isWithinReach = nativeShell.device.system !== 'android' && /^(file|https?):$/.test(location.protocol);
  return isWithinReach ? page : `${site.root}/m/${page}?isPhoneGap=true`;
}

/** Opens the page for medical pictures with this document. It knows nothing of the application, so it also gets the key
 *  for the files. */
export function handOverToViewer(
  services: Pick<Services, 'nativeShell' | 'page' | 'site' | 'user'>,
  record: ImageRecord,
): void {
  const { nativeShell, page, site, user } = services;
  const privateKey = user.getUserPrivateKey() ?? '';
  if (!page.isNativeShell) {
    stored.currentImageData.write(record);
    stored.currentUserPrivateKey.write(privateKey);
    nativeShell.openWindow(site.prepareUrl(getImageWebLocation()), '_blank', 'noopener');
    leaveNothingBehind();
    return;
  }
  nativeShell.hideStatusBar();
  const address = viewerAddress(services);
  const viewer = nativeShell.openPage(address);
  let isReady = false;
  viewer?.addEventListener('loadstop', ({ url = address }) => {
    // The key is for no other site that the connection may have led to.
    if (isReady || originOf(url) !== originOf(address)) return;
    isReady = true;
    const values = [JSON.stringify(record), stored.vemoraUrl.read(), stored.sessionCookie.read(), privateKey];
    viewer.executeScript({ code: `prepareData(${values.map((value) => literal(value ?? '')).join()})` });
  });
  viewer?.addEventListener('exit', () => nativeShell.showStatusBar());
}
