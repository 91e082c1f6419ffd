import { getLanguageText } from '../../../localization';
import { offlineError, RequestError } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import { personShown } from '../../../shell/storage/person-shown';
import { ViewModel } from '../../../toolkit';
import type { BaseShowProtocolViewModel } from '../engine/base-show-protocol-view-model';
import type { TabProtocol } from './tab-protocol';

type Needs = Pick<
  Services,
  'activeProfileService' | 'cacheService' | 'protocolService' | 'reports' | 'user' | 'viewService'
>;

/** View model of the first view in a care protocol's own section. */
export class ProtocolTabViewModel extends ViewModel {
  open?: BaseShowProtocolViewModel;
  hasLoadingError = false;
  /** `#owner` is the person for whom `load` was called last. `#loadingFor` is the person for whom it is still
   *  running. */
  #owner?: string;
  #loadingFor?: string;

  constructor(
    private readonly services: Needs,
    private readonly protocol: TabProtocol,
    private readonly onOpened: () => void,
  ) {
    super();
  }

  get title(): string {
    return getLanguageText(this.protocol.name);
  }

  /** Opens the protocol of the person shown. Installs it first if this person doesn't have it yet. */
  async load(): Promise<void> {
    const { protocolService, reports } = this.services;
    const owner = personShown(this.services);
    if (owner === this.#loadingFor) return;
    if (owner !== this.#owner) this.#show(undefined);
    this.#owner = owner;
    this.#loadingFor = owner;
    this.hasLoadingError = false;
    const isWanted = () => owner === this.#loadingFor && owner === personShown(this.services);
    try {
      let installed = await this.#find();
      // `installTabProtocol` installs for the person shown. So it is called only if the user hasn't chosen another
      // person meanwhile.
      if (isWanted()) installed ??= await protocolService.installTabProtocol(this.protocol);
      const isOpen = installed?._id === this.open?.protocol._id;
      const protocol =
        installed && isWanted() && !isOpen ? await protocolService.prepareProtocol(installed) : undefined;
      if (protocol && isWanted()) this.#show(protocol);
    } catch (error) {
      if (!(error instanceof RequestError)) reports.trackError(error);
      // A protocol that is already open stays visible, so the error is shown only if there is none.
      if (isWanted()) this.hasLoadingError = !this.open;
    }
    const isOpened = isWanted() && this.open;
    if (owner === this.#loadingFor) this.#loadingFor = undefined;
    if (isOpened) this.onOpened();
  }

  onViewBound(): void {
    void this.load();
  }

  onViewShown(): void {
    if (this.open) this.open.onViewShown();
    // Nothing is open yet, so the protocol is loaded again. An earlier `load` opens nothing if the user switched to
    // another family member while it was running, and the screen would stay empty.
    else if (!this.hasLoadingError) void this.load();
  }

  override dispose(): void {
    super.dispose();
    this.open?.dispose();
  }

  async #find() {
    const { cacheService, protocolService } = this.services;
    const all = await protocolService.getInstalledProtocols();
    const known = all.find(({ protocolKey }) => protocolKey === this.protocol.key);
    // If the list could not be read, the protocol may be installed already. The error prevents a second installation.
    if (!known && cacheService.isUnread('installedProtocols')) throw offlineError();
    return known;
  }

  #show(protocol?: BaseShowProtocolViewModel): void {
    this.open?.dispose();
    this.open = protocol;
    // `onViewShown` makes this protocol the current one of `protocolService`. So it is called only if the patient is
    // still in this view.
    if (this.services.viewService.getCurrentViewModel() === this) protocol?.onViewShown();
  }
}
