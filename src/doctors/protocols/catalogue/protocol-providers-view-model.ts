import { plainCopy, ViewModel } from '../../../toolkit';
import type { DoctorRecord } from '../../model/doctor-record';
import type { ProtocolCatalogEntry } from '../model/installed-protocol';
import type { ProtocolService } from '../protocol-service';

/** View model for choosing the doctor or clinic that supports the patient in a protocol about to be installed. */
export class ProtocolProvidersViewModel extends ViewModel {
  constructor(
    private readonly protocolService: ProtocolService,
    readonly protocol: ProtocolCatalogEntry,
    readonly providers: DoctorRecord[],
  ) {
    super();
  }

  selectProvider(provider: DoctorRecord): Promise<void> {
    return this.protocolService.installProtocol(plainCopy(this.protocol), plainCopy(provider));
  }
}
