import type { ViewEntry } from '../shell/navigation/view-service';
import type { ProfileEditViewModel } from './edit/profile-edit-view-model';
import type { ProfileBindingService } from './profile-binding-service';
import type { getInitialsFromName } from './rules/names';
import type { validateNames } from './rules/validate-names';
import type { ProfileSpecificFields } from './specific/profile-specific-fields';

declare module '../shell/services' {
  interface Services {
    profileNames: ProfileNames;
  }
}

/** `vemo.profile`: what scripts of editions call of the profile, or put something of their own in its place. */
export interface ProfileNames {
  specific: ProfileSpecificFields;
  profileViews: Record<string, ViewEntry['viewId']>;
  editViewModel: typeof ProfileEditViewModel;
  profileBindingService: ProfileBindingService;
  getInitialsFromName: typeof getInitialsFromName;
  validateNames: typeof validateNames;
}
