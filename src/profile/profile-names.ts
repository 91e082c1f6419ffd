import { protocolViewIds } from '../doctors';
import { addSubscriptionView, subscriptionsView } from '../payments';
import { ProfileEditViewModel } from './edit/profile-edit-view-model';
import { addAllergyView, itemsMultiselectView, profileEditView } from './edit/views';
import { profileHomeView } from './home/view';
import { labResultsView } from './labs/views';
import { prescriptionsView } from './prescriptions/view';
import { nameRules } from './rules/names';
import { ProfileSpecificFields } from './specific/profile-specific-fields';

declare module '../shell/services' {
  interface Services {
    profileNames: ReturnType<typeof createProfileNames>;
  }
}

/** `vemo.profile`: what scripts of editions call of the profile, or put something of their own in its place. */
export const createProfileNames = () =>
  Object.assign(nameRules, {
    /** the edition's own health fields */
    specific: new ProfileSpecificFields(),
    profileViews: {
      home: profileHomeView.viewId,
      edit: profileEditView.viewId,
      addAllergy: addAllergyView.viewId,
      labResults: labResultsView.viewId,
      subscriptions: subscriptionsView.viewId,
      addSubscription: addSubscriptionView.viewId,
      prescriptions: prescriptionsView.viewId,
      profileItemsMultiselect: itemsMultiselectView.viewId,
      ...protocolViewIds,
    },
    editViewModel: ProfileEditViewModel,
  });
