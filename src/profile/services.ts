import type { Services } from '../shell/services';
import { ProfileEditViewModel } from './edit/profile-edit-view-model';
import { addAllergyView, itemsMultiselectView, profileEditView } from './edit/views';
import { FamilyService } from './family/family-service';
import { followRemoval } from './family/follow-removal';
import { profileHomeView } from './home/view';
import { LabCatalogue } from './labs/lab-catalogue';
import { ProfileBindingService } from './profile-binding-service';
import { ProfileService } from './profile-service';
import { getInitialsFromName } from './rules/names';
import { validateNames } from './rules/validate-names';
import { valueConverter } from './rules/value-converter';
import { ProfileSpecificFields } from './specific/profile-specific-fields';
import { type UnitSettings, WeightHeightService } from './weight-height/weight-height-service';

/** What other features and the profile's own screens work with. */
export function createProfileServices(services: Services): void {
  services.profileService = new ProfileService(services);
  services.familyService = new FamilyService(services);
  services.labCatalogue = new LabCatalogue(services);
  services.profileBindingService = new ProfileBindingService(services);
  services.weightHeightService = new WeightHeightService(valueConverter);
  void services.user
    .getFeatureFlag('defaultUnits')
    .then((flag) => services.weightHeightService.initConfig(flag as UnitSettings | undefined));
  followRemoval(services);
  const { profileBindingService, profileService } = services;
  services.publicNames.ofClient({ profileService });
  services.profileNames = {
    specific: new ProfileSpecificFields(),
    profileViews: {
      home: profileHomeView.viewId,
      edit: profileEditView.viewId,
      addAllergy: addAllergyView.viewId,
      profileItemsMultiselect: itemsMultiselectView.viewId,
    },
    editViewModel: ProfileEditViewModel,
    profileBindingService,
    getInitialsFromName,
    validateNames,
  };
  services.publicNames.ofPage({ $ps: profileService, profileBindingService });
  services.publicNames.ofVemo({ profile: services.profileNames });
}
