import { plainCopy } from '../../../toolkit';
import type { InstalledProtocol, ProtocolCatalogEntry } from '../model/installed-protocol';
import type { ProtocolService } from '../protocol-service';
import { type CatalogueNeeds, CatalogueViewModel } from './catalogue-view-model';

/** View model of the catalogue, which lists all care protocols. */
export class SelectProtocolViewModel extends CatalogueViewModel {
  constructor(
    services: CatalogueNeeds,
    protocolService: ProtocolService,
    readonly protocols: ProtocolCatalogEntry[],
    installed: InstalledProtocol[],
  ) {
    super(services, protocolService, installed);
  }

  selectProtocol(entry: ProtocolCatalogEntry): void {
    this.protocolService.showProtocol(plainCopy(entry));
  }

  /** Opens the protocol in place of the catalogue, so that "Back" leads to the profile. */
  async openProtocol(entry: ProtocolCatalogEntry): Promise<void> {
    const installed = plainCopy(this.installedAs(entry));
    await this.services.navigation.goBackAndWait(1);
    await this.protocolService.openProtocol(installed);
  }
}
