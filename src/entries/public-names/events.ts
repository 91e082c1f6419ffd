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

/** Returns the functions and objects for notifications and events that scripts of sites and clinics can use, each under
 *  its public name. */
export function eventNames(services: Services) {
  const { webNotifications } = services;
  return {
    /** members of the global object `vemo` */
    members: { setBadge: (count?: number) => webNotifications.setBadge(count) },
    /** global variables */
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
