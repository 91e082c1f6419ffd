import { createNativeShell } from '../platform/native-shell';
import type { PrivateKeyStore } from '../platform/private-key/private-key-store';
import { AccountActions } from '../shell/account/account-actions';
import { Dialogs } from '../shell/dialogs/dialogs';
import { LoadingTool } from '../shell/dialogs/loading-tool';
import { OpenLinkService } from '../shell/dialogs/open-link-service';
import { OverscrollGuard } from '../shell/dialogs/overscroll-guard';
import { PopupService } from '../shell/dialogs/popup-service';
import { WindowService } from '../shell/dialogs/window-service';
import { FirstRun } from '../shell/lifecycle/first-run';
import { PageLife } from '../shell/lifecycle/page-life';
import { UserStart } from '../shell/lifecycle/user-start';
import { Links } from '../shell/links/links';
import { ModuleService } from '../shell/navigation/module-service';
import { Navigation } from '../shell/navigation/navigation';
import { NavigationState } from '../shell/navigation/navigation-state';
import { SectionService } from '../shell/navigation/section-service';
import { ViewService } from '../shell/navigation/view-service';
import { installErrorHooks } from '../shell/reports/error-hooks';
import { Reports } from '../shell/reports/reports';
import { createServices, type Services } from '../shell/services';
import { Site } from '../shell/site/site';
import { User } from '../shell/user/user';
import type { UserData } from '../shell/user/user-data';
import { Application } from '../toolkit';
import { createDataServices } from './data-services';
import { createEventServices } from './event-services';
import { createHomePage, createTabStrip } from './home-page';

/** Creates the services of the home page. The order counts: some listen to those before them. */
export function createHomeServices(privateKeys: PrivateKeyStore, isStorageKept: boolean): Services {
  const services = createServices({ app: new Application(), nativeShell: createNativeShell() });
  createTabStrip(services);
  services.reports = new Reports(services);
  services.user = new User(services, privateKeys);
  services.page = createHomePage(services, isStorageKept);
  services.site = new Site(services);
  installErrorHooks(services);
  createDataServices(services);
  // The request for the user data leaves before anything else is made.
  services.user.start((globalThis as { vemo?: Partial<UserData> }).vemo);
  // Who looks at a share has no sections of their own.
  services.app.tabStrip.isShown = !services.user.isShare;

  services.links = new Links(services);
  services.windowService = new WindowService();
  services.popupService = new PopupService(services);
  services.loadingTool = new LoadingTool(services);
  services.dialogs = new Dialogs(services);
  services.openLinkService = new OpenLinkService(services);
  services.preventOverscroll = new OverscrollGuard();

  services.userStart = new UserStart(services);
  services.firstRun = new FirstRun(services);
  services.pageLife = new PageLife(services);

  services.navigationState = new NavigationState(services.page.defaultSection);
  services.navigation = new Navigation(services);
  services.sectionService = new SectionService(services);
  services.moduleService = new ModuleService(services);
  services.viewService = new ViewService(services);
  services.accountActions = new AccountActions(services);
  createEventServices(services);
  return services;
}
