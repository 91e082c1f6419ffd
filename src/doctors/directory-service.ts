import type { Services } from '../shell/services';
import { VerifiedDoctorService } from './verified-doctor-service';

/** Creates `verifiedDoctorService`, the only service for doctors that most visits need at the start. The others are
 *  created when a screen needs them. */
export function createDirectoryService(services: Services): void {
  services.verifiedDoctorService = new VerifiedDoctorService(services);
  services.publicNames.ofClient({ verifiedDoctorService: services.verifiedDoctorService });
}
