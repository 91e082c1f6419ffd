import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import { AppInfo } from '../../shell/user/app-info';

/** What the phone's application may report by itself. */
interface PhoneEvent {
  event?: 'registered' | 'message';
  /** the phone's token */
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
      onNotificationGCM: ({ event, regid = '', payload }: PhoneEvent) =>
        event === 'registered' ? webNotifications.registerPhone(regid) : webNotifications.receive(payload),
      AppInfo: new AppInfo(services),
      vemoWhiteEventEmitter: WhiteLabelEventEmitter.Get(),
    },
  };
}
