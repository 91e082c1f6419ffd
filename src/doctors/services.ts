import type { Services } from '../shell/services';
import { DoctorService } from './doctor-service';
import { ShareService } from './share-service';
import { VerifiedDoctorService } from './verified-doctor-service';

/** The profile's services join the record before these are used. */
type WithProfile = Services &
  ConstructorParameters<typeof ShareService>[0] &
  ConstructorParameters<typeof VerifiedDoctorService>[0];

export function createDoctorServices(services: Services): void {
  services.shareService = new ShareService(services as WithProfile);
  services.doctorService = new DoctorService(services);
  services.verifiedDoctorService = new VerifiedDoctorService(services as WithProfile);
  const { doctorService, shareService, verifiedDoctorService } = services;
  services.publicNames.ofClient({ doctorService, shareService, verifiedDoctorService });
}
