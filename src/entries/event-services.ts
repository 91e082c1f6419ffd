import { WhiteLabelEventEmitter } from '../shell/events/white-label-events';
import { AppState } from '../shell/hooks/app-state';
import { PatientAppHooks } from '../shell/hooks/patient-app-hooks';
import { AppRequests } from '../shell/links/app-requests';
import { Notifications } from '../shell/notifications/notifications';
import { PayloadQueue } from '../shell/notifications/payload-queue';
import { PayloadTypes, type PushPayload } from '../shell/notifications/payloads';
import type { Services } from '../shell/services';
import { AppInfo } from '../shell/user/app-info';

/** What reaches the application from outside while it runs: notifications, links, and its own coming and going. */
export function createEventServices(services: Services): void {
  services.appState = new AppState();
  services.payloadTypes = new PayloadTypes();
  services.payloadQueue = new PayloadQueue(services);
  services.webNotifications = new Notifications(services);
  services.appRequests = new AppRequests(services);
  services.tabSetups = [];
  services.serviceHooks = new PatientAppHooks(services);
}

/** Their names for scripts of sites and editions, as members of `vemo` and as globals of the page. */
export function eventNames(services: Services) {
  const { webNotifications } = services;
  const takeIn = ({ payload }: { payload?: PushPayload }) => webNotifications.receive(payload);
  return {
    members: { setBadge: (count?: number) => webNotifications.setBadge(count) },
    globals: {
      webNotifications: Object.assign(webNotifications, {
        // Scripts write it so.
        requestBrowserPermimssions: () => webNotifications.choosePush(),
      }),
      onNotificationAPN: takeIn,
      onNotificationGCM: takeIn,
      AppInfo: new AppInfo(services),
      vemoWhiteEventEmitter: WhiteLabelEventEmitter.Get(),
    },
  };
}
