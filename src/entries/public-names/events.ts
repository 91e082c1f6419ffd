import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import { AppInfo } from '../../shell/user/app-info';

/** What a script of the phone's application passes on from its push. */
interface PhoneEvent {
  /** Android's token of the device; then nothing else comes with it */
  regid?: string;
  payload?: PushPayload;
}

/** Notifications and events for scripts of sites and editions, as members of `vemo` and as globals of the page. */
export function eventNames(services: Services) {
  const { webNotifications } = services;
  return {
    members: { setBadge: (count?: number) => webNotifications.setBadge(count) },
    globals: {
      webNotifications: Object.assign(webNotifications, {
        // Scripts write it so.
        requestBrowserPermimssions: () => webNotifications.choosePush(),
      }),
      onNotificationAPN: ({ payload }: PhoneEvent) => webNotifications.receive(payload),
      onNotificationGCM: ({ regid, payload }: PhoneEvent) =>
        regid ? void webNotifications.registerDevice(regid) : webNotifications.receive(payload),
      AppInfo: new AppInfo(services),
      vemoWhiteEventEmitter: WhiteLabelEventEmitter.Get(),
    },
  };
}
