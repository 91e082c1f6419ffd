import { config } from '../../config';
import { startAnalyticsOnPhone } from '../../platform/page-analytics';
import { wait } from '../../shell/helpers/wait';
import { features } from '../features';
import type { SignInServices } from '../services';
import { storedHere } from '../stored-keys';
import { beginRegistration, followAppLinks } from './app-links';
import { continueWithEmailCode } from './email-code';
import { getInitialView } from './first-view';

/** Time-out in milliseconds for preparations by services and by scripts of clinics. They may be slow or never
 *  finish. */
const PATIENCE = 4000;

/** Shows the first view. Resolves when the page can be used. */
export async function startPage(services: SignInServices, element: Element): Promise<void> {
  const { appRequests, nativeShell, navigation, page } = services;
  startAnalytics(services);
  // Removes the view of an earlier visit from the address, because its view model is gone.
  history.replaceState(history.state, '', location.pathname + location.search);
  for (const { views, start } of features) {
    navigation.registerViews(views);
    start?.(services);
  }
  if (!page.isNativeShell) {
    await showFirstView(services, element);
    return beginRegistration(appRequests.getAppRequest('new-registration'), services);
  }
  await new Promise<void>((resolve) => nativeShell.onReady(resolve));
  nativeShell.showStatusBar();
  void attempt(services, async () => (await import('./tapped-notices')).keepTappedNotices(services));
  const openLinks = followAppLinks(services);
  await showFirstView(services, element);
  openLinks();
}

function startAnalytics({ page, reports }: SignInServices): void {
  if (config.ANALYTICS_ID) {
    const clientId = storedHere.analyticsClientId.read() ?? crypto.randomUUID();
    storedHere.analyticsClientId.write(clientId);
    startAnalyticsOnPhone(config.ANALYTICS_ID, clientId);
  }
  reports.trackLoginEvent('init', 'LOGIN', page.isNativeShell ? 'MOBILE' : 'WEB');
}

/** Runs the preparations on which the choice of the first view depends. Never rejects. */
export async function initLoginService(services: SignInServices): Promise<void> {
  const { loginService, specificService } = services;
  await Promise.all([
    attempt(services, () => loginService.initProviders()),
    attempt(services, () => specificService.init()),
  ]);
}

/** Runs a preparation, but waits only until the time-out. Reports errors, and never rejects. */
export async function attempt({ reports }: Pick<SignInServices, 'reports'>, prepare: () => unknown): Promise<void> {
  // The async function also catches synchronous errors of `prepare`.
  const work = (async () => prepare())().catch((error) => reports.trackError(error));
  await Promise.race([work, wait(PATIENCE)]);
}

async function showFirstView(services: SignInServices, element: Element): Promise<void> {
  const { app, messages, navigation, specificService } = services;
  await initLoginService(services);
  app.begin(element, () => navigation.followSteps());
  await navigation.openFirst(getInitialView(services));
  await attempt(services, () => specificService.beforeLoginStart());
  await continueWithEmailCode(services).catch((error) => messages.showError(error));
}
