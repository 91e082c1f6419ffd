import type { MedicalFormDefinition } from '../../assistant';
import { config } from '../../config';
import { texts } from '../../localization';
import type { ViewId } from '../../shell/navigation/view-service';
import { offlineError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { BaseShowProtocolViewModel } from './engine/base-show-protocol-view-model';
import { localsOf, type ProtocolLocals } from './engine/component-code';
import { runPageScript } from './engine/run-code';
import type { InstalledProtocol, ProtocolFormDefinition } from './model/installed-protocol';
import { type PagesOptions, type ProtocolPages, ProtocolPagesViewModel } from './pages/protocol-pages-view-model';
import { ProtocolRecords, type RecordNeeds } from './protocol-records';
import { loadLayout } from './show/load-layout';
import { protocolPagesView, showProtocolView } from './views';

export type ProtocolNeeds = RecordNeeds &
  Pick<
    Services,
    'accountActions' | 'featureParts' | 'moduleService' | 'page' | 'sectionService' | 'site' | 'viewService'
  >;

/** Opens care protocols: makes a view model of a stored protocol, and shows it. */
export abstract class BaseProtocolService extends ProtocolRecords {
  /** view model of the protocol that was shown last; undefined after the patient has gone back from it */
  currentViewModel?: BaseShowProtocolViewModel;
  readonly showProtocolViewId: ViewId = showProtocolView.viewId;
  readonly protocolPagesViewId: ViewId = protocolPagesView.viewId;

  constructor(protected override readonly services: ProtocolNeeds) {
    super(services);
  }

  abstract createShowProtocolViewModel(protocol: InstalledProtocol, locals: ProtocolLocals): BaseShowProtocolViewModel;

  get currentProtocol(): InstalledProtocol | undefined {
    return this.currentViewModel?.protocol;
  }

  /** Loads the files that installed protocols need, so that the protocols open without a delay, and even without a
   *  connection. */
  async prepareScreen(): Promise<void> {
    const { viewEngine } = this.services.app;
    const screens = [showProtocolView, protocolPagesView].map(({ elementId }) => viewEngine.find(elementId)?.load());
    const layouts = (this.installedProtocols ?? []).map(({ meta }) => loadLayout(meta));
    await Promise.allSettled([...screens, ...layouts]);
  }

  /** Opens an installed protocol. Resolves without opening it if it needs a newer version of the application, if it is
   *  no longer installed, or if the patient has gone to another screen meanwhile. */
  async openProtocol(
    protocol?: Pick<InstalledProtocol, '_id' | 'meta'>,
    data: object = {},
    viewId = this.showProtocolViewId,
  ): Promise<void> {
    if (!protocol || !this.checkVersion(protocol)) return;
    const isHere = this.services.viewService.rememberView();
    const reading = this.getInstalledProtocols();
    await this.services.navigation.guardSlowPromise(reading);
    const all = await reading;
    const installed = all.find(({ _id }) => _id === protocol._id);
    if (!installed) {
      // The protocol was removed on another device, but the profile still shows it.
      this.refreshProfileProtocols(all);
      void this.services.dialogs.showMessage(texts.appNotAdded);
      return;
    }
    if (!isHere()) return;
    const viewModel = await this.prepareProtocol(installed, data);
    this.currentViewModel = viewModel;
    this.services.viewService.navigateToView(viewId, viewModel);
    await viewModel.started;
  }

  /** Resolves with the view model of an installed protocol. If the protocol has a script for the whole page (in the
   *  component "vendor"), the script runs first. */
  async prepareProtocol(installed: InstalledProtocol, data: object = {}): Promise<BaseShowProtocolViewModel> {
    const viewModel = this.createShowProtocolViewModel(installed, localsOf(installed.meta.locals));
    viewModel.data = data;
    const vendor = viewModel.getComponent('vendor')?.expressions;
    if (vendor) await runPageScript(installed.protocolKey, vendor);
    return viewModel;
  }

  /** Returns whether the application is new enough for a protocol. If it isn't, the user gets a message that says
   *  so. */
  checkVersion({ meta }: Pick<InstalledProtocol, 'meta'>): boolean {
    const { dialogs, page } = this.services;
    // Only phones can have an old build: browsers always load the newest.
    const build = page.isNativeShell && config.vemoraBuildVersion.slice(0, 'yyyy-mm-dd'.length);
    const isTooOld = Boolean(build && meta.minVersion && meta.minVersion > build);
    if (isTooOld) void dialogs.showMessage(texts.protocolMinVersion);
    return !isTooOld;
  }

  /** Opens an installed protocol and, if `componentId` is given, that component. */
  async navigateToProtocol([key, componentId, argument]: string[], isOpen = false): Promise<boolean> {
    if (!isOpen) {
      const protocol = await this.findInstalled(key!);
      if (!protocol) return false;
      await this.openProtocol(protocol);
      if (!componentId) return true;
      if (this.currentProtocol?._id !== protocol._id) return false;
    }
    return this.currentViewModel?.navigateTo(componentId, argument) ?? false;
  }

  /** Called when a protocol opens. Does nothing by default. A clinic's script can replace this function to load records
   *  of the clinic's own. */
  async initializeSpecificItems(..._: unknown[]): Promise<void> {}

  /** Lets the patient fill in `data` page by page. The promise never settles if the patient leaves earlier. */
  startPages(
    pages: ProtocolPages,
    data: Record<string, unknown> = {},
    parent: BaseShowProtocolViewModel,
    options: PagesOptions = {},
  ): Promise<Record<string, unknown>> {
    const { services } = this;
    return new Promise((resolve) => {
      services.viewService.navigateToView(
        protocolPagesView,
        new ProtocolPagesViewModel(services, pages, resolve, data, parent, options),
      );
    });
  }

  /** Shows a questionnaire, and resolves with the patient's answers. If the patient leaves the questionnaire, the
   *  promise never resolves. */
  async startForm(
    key: string,
    form: ProtocolFormDefinition,
    formId: string,
    oldData?: object[],
  ): Promise<Record<string, unknown>> {
    const { featureParts, moduleService, navigation } = this.services;
    await navigation.guardSlowPromise(featureParts.ready('assistant'));
    const { standaloneMedicalFormService } = moduleService.getModuleByName('messages')!;
    const definition = form as MedicalFormDefinition & ProtocolFormDefinition;
    return standaloneMedicalFormService.start(key, definition, formId, oldData, 'protocol-view');
  }

  /** Keeps the answers for the next start of the form, because they could not be recorded. */
  restoreForm(key: string): void {
    this.services.moduleService.getModuleByName('messages')!.standaloneMedicalFormService.restore(key);
  }

  startComponent(componentId: string): void {
    this.currentViewModel?.startComponent(componentId);
  }

  componentReady(elementId: string): void {
    this.currentViewModel?.componentReady(elementId);
  }

  clearCurrentProtocol(): void {
    this.currentViewModel = undefined;
  }

  /** Updates a protocol when it is shown again. A protocol in a tab stays open while others are shown, and may have
   *  missed changes. */
  onProtocolShown(viewModel: BaseShowProtocolViewModel): void {
    this.currentViewModel = viewModel;
    void this.getInstalledProtocols().then((installed) => this.updateCurrentProtocol(installed));
    if (viewModel.isStarted) void this.readNotifications(viewModel.protocol._id);
  }

  /** Updates the protocols that the profile shows. */
  refreshProfileProtocols(installedProtocols: InstalledProtocol[]): void {
    this.services.profileService.trigger('protocolsUpdated', { installedProtocols });
  }

  override updateCurrentProtocol(installed: InstalledProtocol[]): void {
    const protocol = installed.find(({ _id }) => _id === this.currentProtocol?._id);
    if (protocol) this.currentViewModel!.changeProtocol(protocol);
  }

  async findInstalled(key: string): Promise<InstalledProtocol | undefined> {
    const find = async () => (await this.getInstalledProtocols()).find(({ protocolKey }) => protocolKey === key);
    const known = await find();
    if (known) return known;
    // The cached list may lack a protocol that a doctor has just added.
    this.forgetInstalled();
    const added = await find();
    if (added) this.refreshProfileProtocols(this.installedProtocols!);
    else if (this.services.cacheService.isUnread('installedProtocols')) throw offlineError();
    else void this.services.dialogs.showMessage(texts.appNotAdded);
    return added;
  }
}
