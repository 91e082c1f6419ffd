import { config } from '../../config';
import type { TabStrip } from '../../toolkit';
import { isPageFilled } from '../helpers/later';
import type { ServiceHooks } from '../lifecycle/service-hooks';
import type { PushPayload } from '../notifications/payloads';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';
import { PreloadedLists } from '../storage/preloaded-lists';
import type { UserData } from '../user/user-data';
import { showContentHubTab } from './content-hub-tab';
import { readUserValues, storeUserValues, userValuesOf } from './user-values';
import { WhiteLabelEventEmitter } from './white-label-events';

/** function that adds or changes tabs before the application starts */
export type TabSetup = (tabStrip: TabStrip, userReady: Promise<void>, modulesLoaded: Promise<void>) => Promise<void>;

type HookServices = Pick<
  ShellServices,
  | 'activeProfileService'
  | 'app'
  | 'appRequests'
  | 'appState'
  | 'cacheService'
  | 'moduleService'
  | 'nativeShell'
  | 'page'
  | 'payloadQueue'
  | 'reports'
  | 'sectionService'
  | 'server'
  | 'site'
  | 'tabSetups'
  | 'user'
  | 'webNotifications'
>;

/** Lifecycle hooks of the patient's application. */
export class PatientAppHooks implements ServiceHooks {
  readonly #lists: PreloadedLists;
  /** True once the application has started. Links that arrive earlier are opened at the end of the start. */
  isAppInitialized = false;

  constructor(
    private readonly services: HookServices,
    filled: Promise<unknown> = isPageFilled,
  ) {
    this.#lists = new PreloadedLists(services, filled);
    services.tabSetups.push((tabStrip) => showContentHubTab(services, tabStrip));
    // The request "auth" arrives if the user comes from a partner's site and is already signed in. A clinic's script
    // may react to the event "app.updateProvider".
    services.appRequests.register('auth', () => WhiteLabelEventEmitter.Get().trigger('app.updateProvider', {}), {
      isAlone: services.page.defaultSection !== 'messages',
    });
  }

  get preloadedEntities(): Readonly<Record<string, string>> {
    return this.#lists.entities;
  }

  preloadInitialData(): void {
    this.#lists.start();
  }

  preloadData(name: keyof PreloadedLists['entities']): void {
    this.#lists.load(name);
  }

  loadVemoData(userData: UserData, storage: Storage): void {
    const values = userValuesOf(userData);
    Object.assign(this.services.user, values);
    storeUserValues(values, storage);
  }

  getConfigFromCache(storage: Storage): void {
    const { user } = this.services;
    Object.assign(user, readUserValues(storage, user));
  }

  /** Calls all functions that set up tabs. If one of them fails, only its own tabs are missing. */
  async onTabStripInit(tabStrip: TabStrip, userReady: Promise<void>, modulesLoaded: Promise<void>): Promise<void> {
    const { reports, tabSetups } = this.services;
    const results = await Promise.allSettled(tabSetups.map((setUp) => setUp(tabStrip, userReady, modulesLoaded)));
    for (const result of results) if (result.status === 'rejected') reports.trackError(result.reason);
  }

  async onAppInitialize(): Promise<void> {
    if (!this.checkOrdavioUser()) return;
    const { appRequests, appState, moduleService, payloadQueue, user } = this.services;
    this.isAppInitialized = true;
    appState.isRunning = true;
    appState.trigger('running', {});
    // Without `configPromise`, the page has usually started with the user data that is stored on the device. The open
    // section may then show outdated data, so it is refreshed.
    if (!user.configPromise) moduleService.refreshCurrentModule();
    moduleService.trigger('appStartedEvent', {});
    await payloadQueue.deliver();
    await appRequests.handleWaiting();
  }

  onPrepareResumeApp(): void {
    this.services.appState.trigger('resuming', {});
  }

  onResumeAppOffline(): void {
    this.services.appState.trigger('offline', {});
  }

  onResumeApp(): void {
    const { app, appState, moduleService, payloadQueue } = this.services;
    appState.isRunning = true;
    this.#lists.loadUnread();
    appState.trigger('running', {});
    moduleService.refreshCurrentModule();
    void payloadQueue.deliver();
    app.trigger('stateChanged', { running: true });
  }

  onPauseApp(): void {
    const { app, appState } = this.services;
    appState.isRunning = false;
    appState.trigger('paused', {});
    app.trigger('stateChanged', { running: false });
  }

  onDeviceReady(): void {
    void this.services.webNotifications.onDeviceReady();
    this.services.nativeShell.onAppLink((link) => {
      if (!link.path) return;
      stored.appLinkEventData.write(link);
      if (this.isAppInitialized) void this.services.appRequests.handleWaiting();
    });
  }

  requestPermissions(): void {
    this.services.appState.trigger('permissions', {});
  }

  processNotification(payload: PushPayload): void {
    this.services.payloadQueue.add(payload);
  }

  /** Makes users without an account at the booking partner sign in again to get one. Returns false for them. */
  checkOrdavioUser(): boolean {
    const { page, site, user } = this.services;
    const { profileOrdavioData = {} } = user.customData;
    if (
      page.isNativeShell ||
      config.vemoraEnvironment === 'localhost' ||
      !config.featuresConfig.ordavioIntegrationEnabled ||
      Object.keys(profileOrdavioData).length
    )
      return true;
    console.log(`No partner account: ${user.id}`);
    site.redirectToLogin(true);
    return false;
  }
}
