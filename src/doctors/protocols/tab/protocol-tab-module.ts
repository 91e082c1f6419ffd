import type { SectionModule } from '../../../shell/navigation/module-service';
import { defineView, type ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { ProtocolTabViewModel } from './protocol-tab-view-model';
import type { TabProtocol } from './tab-protocol';

/** Module of a section that shows a single care protocol. */
export class ProtocolTabModule implements SectionModule {
  readonly features = ['protocols'];
  readonly #view: ViewEntry<ProtocolTabViewModel>;
  /** Path of the part to open, from the last call of `navigateTo`. It is kept until the protocol has loaded. */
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
      keepsPerson: true,
      hasTabStrip: true,
    });
    services.viewService.registerViews([this.#view]);
    services.activeProfileService.bind('personChosen', () => {
      if (services.moduleService.currentModule === this) services.moduleService.navigateToDefaultView();
    });
  }

  prepareDefaultView(done: () => void): void {
    const { viewService } = this.services;
    const viewModel = this.#viewModel;
    void viewModel?.load();
    viewService.navigateToView(this.#view, viewModel ?? (() => this.#createViewModel()));
    done();
  }

  /** Opens a part of the protocol. The first text in `path` names this section and isn't needed here. The second is the
   *  id of the component to open, and the third is an argument for this component. */
  navigateTo(path: string[]): void {
    this.#path = path;
    void this.#follow();
  }

  get #viewModel(): ProtocolTabViewModel | undefined {
    const { viewService } = this.services;
    return viewService.isBound(this.#view) ? viewService.getViewModel(this.#view) : undefined;
  }

  async #createViewModel(): Promise<ProtocolTabViewModel> {
    const { ProtocolTabViewModel } = await import('./protocol-tab-view-model');
    return new ProtocolTabViewModel(this.services, this.protocol, () => this.#follow());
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
