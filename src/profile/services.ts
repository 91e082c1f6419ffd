/*
 * Fills the shared `services` object with the services of the profile, then connects them to the
 * rest of the program. A service can be read from `services` only after its own assignment has
 * run, so the listeners and the published names come after the assignments.
 */
import type { Services } from '../shell/services';
import type { UnitSettings } from './display-units';
import { FamilyService } from './family/family-service';
import { followRemoval } from './family/follow-removal';
import { LabCatalogue } from './labs/lab-catalogue';
import { namesForScripts } from './names-for-scripts';
import { PrescriptionListViewModel } from './prescriptions/prescription-list-view-model';
import { ProfileBindingService } from './profile-binding-service';
import { createProfileNames } from './profile-names';
import { ProfileService } from './profile-service';
import { valueConverter } from './rules/value-converter';
import { WeightHeightService } from './weight-height/weight-height-service';

/** Makes the services of the profile, for its own screens and for other features. */
export function createProfileServices(services: Services): void {
  // The members from `namesForScripts` are copied onto the service instance itself, so whoever
  // holds `profileService` reaches both through one object.
  services.profileService = Object.assign(new ProfileService(services), namesForScripts(services));
  services.familyService = new FamilyService(services);
  services.labCatalogue = new LabCatalogue(services);
  services.profileNames = createProfileNames();
  services.profileBindingService = new ProfileBindingService(services);
  services.prescriptionsViewModel = new PrescriptionListViewModel(services);
  services.weightHeightService = new WeightHeightService(valueConverter);
  // Nothing waits for the flag, so `weightHeightService` is already in use by others before
  // `initConfig` gets the units.
  void services.user
    .getFeatureFlag('defaultUnits')
    .then((flag) => services.weightHeightService.initConfig(flag as UnitSettings | undefined));
  services.activeProfileService.bind('activeProfileChanged', () => void services.profileService.showPerson());
  followRemoval(services);
  // Adds the card that offers e-mail notifications in a conversation. Its code is loaded only with the conversations.
  services.threadExtensions.add(() => import('./settings/suggest-notify/extension'));
  const { profileBindingService, profileService } = services;
  services.publicNames.ofClient({ profileService });
  services.publicNames.ofPage({ $ps: profileService, profileBindingService });
  // `Object.assign` returns its first argument, so `services.profileNames` itself gains
  // `profileBindingService` here.
  services.publicNames.ofVemo({ profile: Object.assign(services.profileNames, { profileBindingService }) });
}
