import type { Services } from '../shell/services';
import { VerifiedDoctorService } from './verified-doctor-service';

/** Makes the directory's service without the other services of doctors, because the first screen of most visits needs
 *  only this one. */
export function createDirectoryService(services: Services): void {
  services.verifiedDoctorService = new VerifiedDoctorService(services);
  services.publicNames.ofClient({ verifiedDoctorService: services.verifiedDoctorService });
}
