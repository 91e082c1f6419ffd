import type { Services } from '../shell/services';
import { LabCatalogue } from './labs/lab-catalogue';
import { ProfileBindingService } from './profile-binding-service';
import { ProfileService } from './profile-service';

/** What other features and the profile's own screens work with. */
export function createProfileServices(services: Services): void {
  services.profileService = new ProfileService(services);
  services.labCatalogue = new LabCatalogue(services);
  services.profileBindingService = new ProfileBindingService(services);
  const { profileBindingService, profileService } = services;
  services.publicNames.ofClient({ profileService });
  services.publicNames.ofPage({ $ps: profileService, profileBindingService });
}
