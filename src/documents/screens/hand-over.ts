import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { stored } from '../../shell/storage/keys';
import type { ImageRecord } from '../model/image-record';

/** Returns the path of the viewer page. "desktop=1" in an address selects the desktop version, so it is passed on. */
export const getImageWebLocation = (address = location.href): string =>
  address.split(/[?&#]/).includes('desktop=1') ? '/image?desktop=1' : '/image';

/** Returns the text as a JavaScript string literal. All characters are escaped that could end the literal. */
const literal = (text: string): string =>
  JSON.stringify(text).replaceAll('\u2028', '\\u2028').replaceAll('\u2029', '\\u2029');

const originOf = (address: string): string => new URL(address, location.href).origin;

/** milliseconds after which data for the viewer page is deleted if that page hasn't taken it */
const PATIENCE = 60_000;
let cleaning: ReturnType<typeof setTimeout>;

/** Deletes data that the viewer page hasn't taken, because every page of the site could read the private key in it. */
function leaveNothingBehind(): void {
  clearTimeout(cleaning);
  cleaning = setTimeout(() => {
    stored.currentImageData.remove();
    stored.currentUserPrivateKey.remove();
  }, PATIENCE);
}

function viewerAddress({ nativeShell, site }: Pick<Services, 'nativeShell' | 'site'>): string {
  const page = `image.${texts._language}.html`;
  // On Android, the in-app browser can't open the application's own files. On iPhones, it can't open them if their
  // addresses begin with "app:". In both cases, the page is loaded from the site.
  const isWithinReach = nativeShell.device.system !== 'android' && /^(file|https?):$/.test(location.protocol);
  return isWithinReach ? page : `${site.root}/m/${page}?isPhoneGap=true`;
}

/** Opens the viewer page, and gives it the document's record and the private key. */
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
    // A network may have redirected the browser to another site, which must not get the private key.
    if (isReady || originOf(url) !== originOf(address)) return;
    isReady = true;
    const values = [JSON.stringify(record), stored.vemoraUrl.read(), stored.sessionCookie.read(), privateKey];
    viewer.executeScript({ code: `prepareData(${values.map((value) => literal(value ?? '')).join()})` });
  });
  viewer?.addEventListener('exit', () => nativeShell.showStatusBar());
}
