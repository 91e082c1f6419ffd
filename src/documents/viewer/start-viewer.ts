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

/** Id of the last user who has signed in here. */
const currentUser = () => String(stored.vemo.read()?.id);

/** The home page leaves document and key where every page of the site can read them. They move to this tab at once, which
 *  keeps them for its own reload. */
function takeHandedOver(): void {
  const [data, key] = [stored.currentImageData.take(), stored.currentUserPrivateKey.take()];
  if (!data) return;
  stored.shownImageData.write(JSON.stringify(data));
  stored.shownImageKey.write(key ?? '');
  stored.shownImageOwner.write(currentUser());
}

/** Leaves the page once the picture's owner has signed out, also when somebody else has signed in since. This tab then keeps
 *  neither the picture nor the private key that it was given. Returns whether it is so. */
function leaveAfterOwner(): boolean {
  if (!stored.shownImageKey.read()) return false;
  if (localStorage.getItem(STORED_UNDER) !== null && stored.shownImageOwner.read() === currentUser()) return false;
  for (const value of [stored.shownImageData, stored.shownImageKey, stored.shownImageOwner]) value.remove();
  // The next page may take long to arrive.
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

/** In a browser at once; in the phone's application when it has handed the document over. */
export function startViewer(isNativeShell: boolean): void {
  guardSecondPresses();
  document.title = texts.imageViewer;
  // A step of an earlier visit.
  if (location.hash) history.replaceState(null, '', location.pathname + location.search);
  if (!isNativeShell) {
    takeHandedOver();
    addEventListener('storage', leaveAfterOwner);
    // After "Back" the browser may show the page as it was left.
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
