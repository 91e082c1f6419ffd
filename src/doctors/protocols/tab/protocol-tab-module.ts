import type { SectionModule } from '../../../shell/navigation/module-service';
import { defineView } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { ProtocolTabViewModel } from './protocol-tab-view-model';
import type { TabProtocol } from './tab-protocol';

/** The section of a care protocol that has one. */
export class ProtocolTabModule implements SectionModule {
  readonly features = ['protocols'];
  readonly #view;
  #viewModel?: ProtocolTabViewModel;
  /** The latest way asked for; it waits until the protocol is open. */
  #path?: string[];

  constructor(
    private readonly services: Services,
    private readonly protocol: TabProtocol,
    section: string,
  ) {
    this.#view = defineView({
      viewId: Symbol(section),
      elementId: `#tabstrip-${section}`,
      screen: () => import('./ProtocolTabScreen.vue'),
      isPersistent: true,
      hasTabStrip: true,
    });
    services.viewService.registerViews([this.#view]);
  }

  async prepareDefaultView(done: () => void): Promise<void> {
    const { viewService } = this.services;
    if (!this.#viewModel) {
      const { ProtocolTabViewModel } = await import('./protocol-tab-view-model');
      this.#viewModel ??= new ProtocolTabViewModel(this.services, this.protocol, () => this.#follow());
    }
    viewService.navigateToView(this.#view, this.#viewModel);
    done();
    await this.#viewModel.load();
  }

  /** Leads into the protocol: its component, and what that is given. */
  navigateTo(path: string[]): void {
    this.#path = path;
    void this.#follow();
  }

  async #follow(): Promise<void> {
    const open = this.#viewModel?.open;
    await open?.started;
    if (!open || !this.#path) return;
    const [, componentId, argument] = this.#path;
    this.#path = undefined;
    open.navigateTo(componentId, argument);
  }
}
