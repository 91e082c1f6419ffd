import { createApp } from 'vue';
import { config } from '../../config';
import { texts } from '../../localization';
import { startAnalyticsOnPhone } from '../../platform/page-analytics';
import { STORED_UNDER } from '../../platform/private-key/stored-under';
import { stored } from '../../shell/storage/keys';
import { parseJson } from '../../shell/storage/stored-value';
import { guardSecondPresses } from '../../toolkit/second-press';
import '../../toolkit/uses-keys';
import type { ImageRecord } from '../model/image-record';
import { ImageViewer } from './image-viewer';
import ViewerScreen from './screen/ViewerScreen.vue';
import { type OpenRequest, ServiceFiles } from './service-files';

const platform = /Android/.test(navigator.userAgent) ? 'android' : undefined;

/** Returns the id of the user who has signed in last on this browser, even if that user has signed out since. */
const currentUser = () => String(stored.vemo.read()?.id);

/** Moves the document and the private key to `sessionStorage`, where other tabs can't read them. */
function takeHandedOver(): void {
  const [data, key] = [stored.currentImageData.take(), stored.currentUserPrivateKey.take()];
  if (!data) return;
  stored.shownImageData.write(JSON.stringify(data));
  stored.shownImageKey.write(key ?? '');
  stored.shownImageOwner.write(currentUser());
}

/** Leaves the page if the user who opened the document has signed out. Returns whether the page is being left. */
function leaveAfterOwner(): boolean {
  if (!stored.shownImageKey.read()) return false;
  // A sign-out removes the stored private key. If another user has signed in since then, the id differs.
  if (localStorage.getItem(STORED_UNDER) !== null && stored.shownImageOwner.read() === currentUser()) return false;
  for (const value of [stored.shownImageData, stored.shownImageKey, stored.shownImageOwner]) value.remove();
  // Hides the picture immediately, because the next page may take long to load.
  document.body.hidden = true;
  location.replace('/m-login/?noredirect=true');
  return true;
}

function showDocument(isNativeShell: boolean): void {
  const record = parseJson<ImageRecord | null>(stored.shownImageData.read() ?? '');
  const service = new ServiceFiles(record?._id ?? '', stored.shownImageKey.read(), isNativeShell);
  Object.assign(window, {
    vemoraHeaders: service.headers,
    wadoImageProtocol: new URL(service.root).protocol,
    setVemoraHeaders: (request: OpenRequest) => {
      for (const [name, value] of Object.entries(service.headers)) request.setRequestHeader(name, value);
    },
  });
  const viewer = new ImageViewer(record ?? { _id: '' }, service, platform);
  Object.assign(window, { $app: viewer, $local: texts });
  const isAlone = isNativeShell || matchMedia('(display-mode: standalone)').matches;
  createApp(ViewerScreen, { vm: viewer, hasHeader: isAlone }).mount('#app');
}

/** Shows the document. In a browser, this happens immediately. In the phone's application, it happens when the
 *  application calls `prepareData`. */
export function startViewer(isNativeShell: boolean): void {
  guardSecondPresses();
  document.title = texts.imageViewer;
  // Removes the hash of a dialog that was open before the page was reloaded.
  if (location.hash) history.replaceState(null, '', location.pathname + location.search);
  if (!isNativeShell) {
    takeHandedOver();
    addEventListener('storage', leaveAfterOwner);
    // After "Back", the browser may restore the page from its cache without running this script again.
    addEventListener('pageshow', leaveAfterOwner);
    if (!leaveAfterOwner()) showDocument(false);
    return;
  }
  startAnalyticsOnPhone(config.ANALYTICS_ID, stored.analyticsClientId.read() ?? crypto.randomUUID());
  const prepareData = (record: string, host: string, session: string, privateKey: string): void => {
    stored.shownImageData.write(record);
    stored.shownImageKey.write(privateKey);
    stored.vemoraUrl.write(host);
    stored.sessionCookie.write(session);
    showDocument(true);
  };
  Object.assign(window, { prepareData });
}
