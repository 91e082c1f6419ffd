import { plainCopy } from '../../../toolkit';
import type { InstalledProtocol, ProtocolCatalogEntry } from '../model/installed-protocol';
import type { ProtocolService } from '../protocol-service';
import { type CatalogueNeeds, CatalogueViewModel } from './catalogue-view-model';

export interface ProtocolInfo extends ProtocolCatalogEntry {
  /** HTML that contains several languages; `localHtml` returns the part in the user's language */
  description?: string;
}

/** View model of the description of one care protocol. */
export class ProtocolInfoViewModel extends CatalogueViewModel {
  constructor(
    services: CatalogueNeeds,
    protocolService: ProtocolService,
    readonly protocol: ProtocolInfo,
    installed: InstalledProtocol[],
  ) {
    super(services, protocolService, installed);
  }

  openProtocol(): Promise<void> {
    return this.protocolService.openProtocol(plainCopy(this.installedAs(this.protocol)));
  }
}
