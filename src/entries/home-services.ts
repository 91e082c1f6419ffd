/*
 * Builds the object through which the services of the home page reach each other. Nearly every
 * constructor gets this same object and can take its neighbours from it, so the sequence of the
 * assignments is the dependency order. The user, the page and the error hooks come first, then
 * requests and storage. Next the loading of the user data starts, and after that come dialogs,
 * start-up, navigation and the handling of outside events. The caller gets the filled object back
 * without waiting for the user data.
 */
import { createNativeShell } from '../platform/native-shell';
import type { PrivateKeyStore } from '../platform/private-key/private-key-store';
import { AccountActions } from '../shell/account/account-actions';
import { Dialogs } from '../shell/dialogs/dialogs';
import { LoadingTool } from '../shell/dialogs/loading-tool';
import { OpenLinkService } from '../shell/dialogs/open-link-service';
import { OverscrollGuard } from '../shell/dialogs/overscroll-guard';
import { PopupService } from '../shell/dialogs/popup-service';
import { WindowService } from '../shell/dialogs/window-service';
import { FeatureParts } from '../shell/feature-parts';
import { AppState } from '../shell/hooks/app-state';
import { PatientAppHooks } from '../shell/hooks/patient-app-hooks';
import { FirstRun } from '../shell/lifecycle/first-run';
import { followCalendar } from '../shell/lifecycle/follow-calendar';
import { PageLife } from '../shell/lifecycle/page-life';
import { UserStart } from '../shell/lifecycle/user-start';
import { AppRequests } from '../shell/links/app-requests';
import { Links } from '../shell/links/links';
import { ModuleService } from '../shell/navigation/module-service';
import { Navigation } from '../shell/navigation/navigation';
import { NavigationState } from '../shell/navigation/navigation-state';
import { SectionService } from '../shell/navigation/section-service';
import { ViewService } from '../shell/navigation/view-service';
import { Notifications } from '../shell/notifications/notifications';
import { PayloadQueue } from '../shell/notifications/payload-queue';
import { PayloadTypes } from '../shell/notifications/payloads';
import { PublicNames } from '../shell/public-names';
import { installErrorHooks } from '../shell/reports/error-hooks';
import { Reports } from '../shell/reports/reports';
import { AutoCompleteService } from '../shell/requests/auto-complete-service';
import { RecordSender } from '../shell/requests/record-sender';
import { Requests } from '../shell/requests/requests';
import { serveWhoIsShown } from '../shell/requests/server-of';
import { serviceClock } from '../shell/requests/service-clock';
import { UtilService } from '../shell/requests/util-service';
import { createServices, type Services } from '../shell/services';
import { Site } from '../shell/site/site';
import { ActiveProfileService } from '../shell/storage/active-profile-service';
import { CacheService } from '../shell/storage/cache-service';
import { StorageService } from '../shell/storage/storage-service';
import { User } from '../shell/user/user';
import type { UserData } from '../shell/user/user-data';
import { Application } from '../toolkit';
import { createHomePage, dressApplication } from './home-page';

/** Creates the services of the home page. The order matters: some services use others already when they are created. */
export function createHomeServices(privateKeys: PrivateKeyStore, isStorageKept: boolean): Services {
  // All later steps add fields to this one object. A service that keeps the reference also sees
  // fields assigned after its own creation, but while its constructor runs it can count only on
  // what has been assigned above it.
  const services = createServices({ app: new Application(), nativeShell: createNativeShell() });
  services.featureParts = new FeatureParts(services);
  dressApplication(services);
  // Reports and the user share one key store instance, so a key that is opened or cleared through
  // one is the same for the other.
  services.reports = new Reports(services, privateKeys);
  services.user = new User(services, privateKeys);
  // Takes the user itself and not the services, so the user must already be assigned when this
  // line runs.
  services.publicNames = new PublicNames(services.user);
  // The page must exist before the navigation state is created further down, because its default
  // section is read there. Only the page is told whether storage is kept.
  services.page = createHomePage(services, isStorageKept);
  services.site = new Site(services);
  // Runs once reports, user, page and site are assigned. Errors thrown by the lines above occur
  // before these hooks are installed, so a step that moves up loses their cover.
  installErrorHooks(services);
  createDataServices(services);
  // Starts loading the user data before the remaining services are created, so that it arrives earlier.
  services.user.start((globalThis as { vemo?: Partial<UserData> }).vemo);
  // Visitors who have opened a link to shared records see no tabs.
  services.app.tabStrip.isShown = !services.user.isShare;

  // From here on, services are created while the user data may still be loading, because nothing
  // waits for the start of the user. A constructor below must not assume that the data has
  // arrived.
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

  // The default section is read once, at this moment, and handed over as an argument. A page that
  // is assigned later would make this line fail.
  services.navigationState = new NavigationState(services.page.defaultSection);
  services.navigation = new Navigation(services);
  services.sectionService = new SectionService(services);
  services.moduleService = new ModuleService(services);
  services.viewService = new ViewService(services);
  services.accountActions = new AccountActions(services);
  // Comes last so that the services for events get an object that already holds the dialogs, the
  // navigation and the account actions.
  createEventServices(services);
  return services;
}

/** Creates the services for requests and storage. They must exist before `user.start` loads the user data. */
function createDataServices(services: Services): void {
  // This is the imported instance and not a new one, so modules that import the clock directly
  // share it with the services.
  services.serviceClock = serviceClock;
  followCalendar(services);
  services.activeProfileService = new ActiveProfileService(services);
  services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  services.requests = new Requests(services);
  // Unlike its neighbours, this one gets no services, so its place in the sequence doesn't depend
  // on them.
  services.recordSender = new RecordSender();
  serveWhoIsShown(services);
  services.autoCompleteService = new AutoCompleteService(services);
  services.utilService = new UtilService(services);
}

/** Creates the services for events from outside: notifications, links, and the pausing and resuming of the
 *  application. */
function createEventServices(services: Services): void {
  services.appState = new AppState();
  services.payloadTypes = new PayloadTypes();
  services.payloadQueue = new PayloadQueue(services);
  services.webNotifications = new Notifications(services);
  services.appRequests = new AppRequests(services);
  // A fresh array for each set of services. It is assigned before the hooks are created, so they
  // find a list, though an empty one.
  services.tabSetups = [];
  services.serviceHooks = new PatientAppHooks(services);
}
