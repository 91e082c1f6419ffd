import type { Slot } from 'vue';
import { config } from '../../config';
import { texts } from '../../localization';
import type { ViewId } from '../../shell/navigation/view-service';
import type { Services } from '../../shell/services';
import type { BaseShowProtocolViewModel } from './engine/base-show-protocol-view-model';
import { localsOf, type ProtocolLocals } from './engine/component-code';
import { runPageScript } from './engine/run-code';
import type { InstalledProtocol } from './model/installed-protocol';
import { type PagesOptions, ProtocolPagesViewModel } from './pages/protocol-pages-view-model';
import { ProtocolRecords, type RecordNeeds } from './protocol-records';
import { loadLayout } from './show/load-layout';
import { protocolPagesView, showProtocolView } from './views';

export type ProtocolNeeds = RecordNeeds & Pick<Services, 'moduleService' | 'page' | 'site' | 'viewService'>;

/** Opens care protocols: makes a living screen of what the record holds. */
export abstract class BaseProtocolService extends ProtocolRecords {
  /** the protocol that the patient sees, or saw last */
  currentViewModel?: BaseShowProtocolViewModel;
  readonly showProtocolViewId: ViewId = showProtocolView.viewId;

  constructor(protected override readonly services: ProtocolNeeds) {
    super(services);
  }

  abstract createShowProtocolViewModel(protocol: InstalledProtocol, locals: ProtocolLocals): BaseShowProtocolViewModel;

  get currentProtocol(): InstalledProtocol | undefined {
    return this.currentViewModel?.protocol;
  }

  /** Fetches what the first app needs, so that it opens at once. */
  async prepareScreen(): Promise<void> {
    const screen = this.services.app.viewEngine.find(showProtocolView.elementId);
    await Promise.allSettled([screen?.load(), loadLayout()]);
  }

  /** Resolves when it is shown, or says in its place why it can't be. Only installed protocols are opened. */
  async openProtocol(
    protocol?: Pick<InstalledProtocol, '_id' | 'meta'>,
    data: object = {},
    viewId = this.showProtocolViewId,
  ): Promise<void> {
    if (!protocol || !this.checkVersion(protocol)) return;
    const reading = this.getInstalledProtocols();
    await this.services.navigation.guardSlowPromise(reading);
    const installed = (await reading).find(({ _id }) => _id === protocol._id);
    if (!installed) return;
    const viewModel = this.prepareProtocol(installed, data);
    this.services.viewService.navigateToView(viewId, viewModel);
    await viewModel.started;
  }

  /** Makes an installed protocol ready to be drawn. */
  prepareProtocol(installed: InstalledProtocol, data: object = {}): BaseShowProtocolViewModel {
    const viewModel = this.createShowProtocolViewModel(installed, localsOf(installed.meta.locals));
    this.currentViewModel = viewModel;
    const prepare = async () => {
      const vendor = viewModel.getComponent('vendor')?.expressions;
      if (vendor) runPageScript(installed.protocolKey, vendor);
      await this.initializeSpecificItems(installed, viewModel, data);
      await viewModel.started;
      if (!viewModel.hasLoadingError) await this.readNotifications(installed._id);
    };
    prepare().catch((error) => viewModel.fail(error));
    return viewModel;
  }

  /** A phone keeps its build for long. Browsers always have the newest. */
  checkVersion({ meta }: Pick<InstalledProtocol, 'meta'>): boolean {
    const { dialogs, page } = this.services;
    const isTooOld = page.isNativeShell && (meta.minVersion ?? '') > config.vemoraBuildVersion.slice(0, 10);
    if (isTooOld && config.vemoraBuildVersion) void dialogs.showMessage(texts.protocolMinVersion);
    return !isTooOld || !config.vemoraBuildVersion;
  }

  /** Opens an installed protocol by its key, and hands the rest of the way to the code of its component. False: it isn't
   *  installed, or has no such component. */
  async navigateToProtocol([key, componentId, argument]: string[], isOpen = false): Promise<boolean> {
    if (!isOpen) {
      const protocol = await this.#findInstalled(key!);
      if (!protocol) return false;
      await this.openProtocol(protocol);
      if (!componentId) return true;
    }
    const viewModel = this.currentViewModel;
    const component = viewModel?.protocol.meta.components?.find((one) => one.componentId === componentId);
    const expressions = component && viewModel?.getExpressionsObj(component);
    if (!expressions?.onNavigate) return false;
    expressions.onNavigate(argument);
    return true;
  }

  /** For editions with records of their own. */
  async initializeSpecificItems(..._: unknown[]): Promise<void> {}

  /** Shows pages that fill one record. Resolves with it when the patient has finished; whoever leaves them before records
   *  nothing. */
  startPages(
    pages: Slot,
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

  startComponent(componentId: string): void {
    this.currentViewModel?.startComponent(componentId);
  }

  componentReady(elementId: string): void {
    this.currentViewModel?.componentReady(elementId);
  }

  clearCurrentProtocol(): void {
    this.currentViewModel = undefined;
  }

  /** Protocols in tabs stay open while others are seen, and may have missed something. */
  onProtocolShown(viewModel: BaseShowProtocolViewModel): void {
    this.currentViewModel = viewModel;
    this.updateCurrentProtocol(this.installedProtocols ?? []);
  }

  override updateCurrentProtocol(installed: InstalledProtocol[]): void {
    const protocol = installed.find(({ _id }) => _id === this.currentProtocol?._id);
    if (protocol) this.currentViewModel!.changeProtocol(protocol);
  }

  /** A doctor may have added it a moment ago: then only the server knows it. */
  async #findInstalled(key: string): Promise<InstalledProtocol | undefined> {
    const find = async () => (await this.getInstalledProtocols()).find(({ protocolKey }) => protocolKey === key);
    const known = await find();
    if (known) return known;
    this.forgetInstalled();
    return find();
  }
}
