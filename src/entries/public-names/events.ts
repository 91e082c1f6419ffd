import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import { AppInfo } from '../../shell/user/app-info';

/** Event that a script of the phone's application passes on from the push service. */
interface PhoneEvent {
  /** Token of an Android device. An event with a token has no other fields. */
  regid?: string;
  payload?: PushPayload;
}

/** Returns functions and services for notifications and events, which scripts of sites and clinics use. `members` are
 *  added to the global object `vemo`, and `globals` become global variables. */
export function eventNames(services: Services) {
  const { webNotifications } = services;
  return {
    members: { setBadge: (count?: number) => webNotifications.setBadge(count) },
    globals: {
      webNotifications: Object.assign(webNotifications, {
        // The typing error in this name must stay, because scripts use the name.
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
