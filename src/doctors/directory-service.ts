import type { Services } from '../shell/services';
import { VerifiedDoctorService } from './verified-doctor-service';

/** Apart from the other services of doctors: the first screen of most visits waits for this one alone. */
export function createDirectoryService(services: Services): void {
  services.verifiedDoctorService = new VerifiedDoctorService(services);
  services.publicNames.ofClient({ verifiedDoctorService: services.verifiedDoctorService });
}
