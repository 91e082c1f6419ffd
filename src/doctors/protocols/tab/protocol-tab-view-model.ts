import { getLanguageText, texts } from '../../../localization';
import { RequestError } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import type { BaseShowProtocolViewModel } from '../engine/base-show-protocol-view-model';
import type { TabProtocol } from './tab-protocol';

/** The first view of a care protocol's own section. */
export class ProtocolTabViewModel extends ViewModel {
  open?: BaseShowProtocolViewModel;
  hasLoadingError = false;

  constructor(
    private readonly services: Pick<Services, 'cacheService' | 'protocolService' | 'reports'>,
    private readonly protocol: TabProtocol,
  ) {
    super();
  }

  get title(): string {
    return getLanguageText(this.protocol.name);
  }

  /** Installs the protocol when the patient doesn't have it yet. Another member of the family has one of their own. */
  async load(): Promise<void> {
    const { cacheService, protocolService, reports } = this.services;
    this.hasLoadingError = false;
    try {
      const all = await protocolService.getInstalledProtocols();
      const known = all.find(({ protocolKey }) => protocolKey === this.protocol.key);
      if (known && known._id === this.open?.protocol._id) return;
      // What couldn't be read may hold it.
      if (!known && cacheService.isUnread('installedProtocols')) throw new RequestError(texts.offlineModeMessage, 0);
      const before = this.open;
      this.open = protocolService.prepareProtocol(known ?? (await protocolService.installTabProtocol(this.protocol)));
      before?.dispose();
      await this.open.started;
    } catch (error) {
      if (!(error instanceof RequestError)) reports.trackError(error);
      this.hasLoadingError = true;
    }
  }

  onViewShown(): void {
    this.open?.onViewShown();
  }

  override dispose(): void {
    super.dispose();
    this.open?.dispose();
  }
}
