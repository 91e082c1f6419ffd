import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import { AppInfo } from '../../shell/user/app-info';

/** Notifications and events for scripts of sites and editions, as members of `vemo` and as globals of the page. */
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
