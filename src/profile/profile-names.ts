/*
 * Puts together the object that scripts of clinics see as the profile's names: the name rules, the
 * health fields, the view ids and the class of the edit form. `Object.assign` adds these to
 * `nameRules` itself and returns that same object, so whoever imports the rules sees the additions
 * and replacements too. The ids of the protocol views are spread last and win over an equal key.
 */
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
    /**
     * Derived from the returned object, so an entry added there is known here as well.
     */
    profileNames: ReturnType<typeof createProfileNames>;
  }
}

/** Returns the content of `vemo.profile`, which scripts of clinics use and can change. */
export const createProfileNames = () =>
  Object.assign(nameRules, {
    /** health fields of the profile; a clinic's script can replace this object */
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
