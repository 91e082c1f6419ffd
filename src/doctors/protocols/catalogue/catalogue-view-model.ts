/*
 * Keeps a list of installed protocols in step with the profile's `protocolsUpdated` event, and
 * starts installations from catalogue entries. Subclasses look an entry up in this list and hand
 * the match to the service to open it.
 */
import type { Services } from '../../../shell/services';
import { plainCopy, ViewModel } from '../../../toolkit';
import type { InstalledProtocol, ProtocolCatalogEntry } from '../model/installed-protocol';
import type { ProtocolService } from '../protocol-service';

export type CatalogueNeeds = Pick<Services, 'navigation' | 'profileService'>;

/** Base class for the screens of the protocol catalogue. These screens show which protocols are installed for the
 *  current person, and can install others. */
export abstract class CatalogueViewModel extends ViewModel {
  private installed: InstalledProtocol[];

  constructor(
    protected readonly services: CatalogueNeeds,
    readonly protocolService: ProtocolService,
    installed: InstalledProtocol[],
  ) {
    super();
    this.installed = installed;
    this.track(() =>
      services.profileService.bind('protocolsUpdated', ({ installedProtocols }) => {
        // Replaces the whole list, so a protocol missing from the event no longer counts as
        // installed.
        this.installed = installedProtocols as InstalledProtocol[];
      }),
    );
  }

  installedAs({ key }: Pick<ProtocolCatalogEntry, 'key'>): InstalledProtocol | undefined {
    return this.installed.find(({ protocolKey }) => protocolKey === key);
  }

  async install(entry: ProtocolCatalogEntry): Promise<void> {
    const wanted = plainCopy(entry);
    // The provider is chosen only after agreement; a refusal ends the installation here without an
    // error.
    if (await this.protocolService.showTermsAndConditions(wanted))
      await this.protocolService.selectProtocolProvider(wanted);
  }
}
