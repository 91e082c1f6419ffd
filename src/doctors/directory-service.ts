import type { Services } from '../shell/services';
import { VerifiedDoctorService } from './verified-doctor-service';

/** The other services for doctors are created later, because the first screen of most visits doesn't need them. */
export function createDirectoryService(services: Services): void {
  services.verifiedDoctorService = new VerifiedDoctorService(services);
  services.publicNames.ofClient({ verifiedDoctorService: services.verifiedDoctorService });
}
