import { config } from '../../config';
import { startAnalyticsOnPhone } from '../../platform/page-analytics';
import { failureText } from '../requests/request-error';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';
import { isOwnVisit } from '../user/own-visit';
import { callHook } from './call-hook';
import { onDeviceReady } from './device-ready';

/** Starts the application once the user is known and the sections are registered. `customize` runs the clinic's script,
 *  and makes sure that the first view is open. If the user has opened the application with a link or a notification,
 *  `startApplication` also opens the view for the link or notification. The promise resolves only when this view is
 *  open or has failed to open. */
export async function startApplication(services: ShellServices, customize: () => Promise<void>): Promise<void> {
  const { accountActions, app, dialogs, moduleService, nativeShell, page, pageLife, site, user, userStart } = services;
  const isOwn = isOwnVisit(user);
  nativeShell.onReady(() => onDeviceReady(services));

  // `callHook` never rejects, so the application starts even if a tab can't be loaded.
  const tabs = callHook(services, 'onTabStripInit', app.tabStrip, userStart.ready, moduleService.modulesLoaded);
  await Promise.all([userStart.ready, moduleService.modulesLoaded, tabs]);
  startAnalytics(services);
  // On a phone, another page runs before this one and loads the user data. If it can't, it sets `isUserDataOld`.
  const isOld = stored.isUserDataOld.take() || !site.isOnLine();
  // True if the user data was loaded just now, so that it needn't be read again. If this page has loaded it itself,
  // `configPromise` is set. On a phone, the page before this one has loaded it, unless `isOld` is true.
  const isFresh = user.configPromise || (page.isNativeShell && !isOld);
  const news = isOwn && !isFresh ? await pageLife.takeNews() : 'taken';
  if (news === 'left') return;
  if (news === 'unreachable') tellOfOldData(services);

  await customize();
  const started = callHook(services, 'onAppInitialize');
  void accountActions.prepareLogoutMenu();
  if (isOwn) {
    services.webNotifications.start();
    pageLife.follow();
    accountActions.prepareReadOnlyMode();
    const { message, options } = config.initialMessage;
    if (message) void moduleService.defaultViewReady.then(() => dialogs.showMessage(message, undefined, options));
  }
  await started;
}

/** Tells the user that the service can't be reached. The application has started with the data stored on the device,
 *  which may be out of date. */
function tellOfOldData({ popupService, site }: ShellServices): void {
  const text = failureText({ status: 0, isTimeout: site.isOnLine() });
  popupService.show({ title: config.clientConfig.productName, text });
}

function startAnalytics({ page, reports, user }: ShellServices): void {
  if (!config.ANALYTICS_ID) return;
  if (page.isNativeShell) startAnalyticsOnPhone(config.ANALYTICS_ID, stored.analyticsClientId.read() ?? user.id);
  reports.trackEvent('init', 'LOAD', 'MOBILE');
}
