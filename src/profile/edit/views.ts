/*
 * Describes the profile's edit, allergy and multiselect views; their components are imported
 * dynamically, so a screen's code is requested only when its `screen` function runs, not when this
 * module loads.
 */
import { defineView } from '../../shell/navigation/view-service';

export const profileEditView = defineView({
  viewId: 2,
  elementId: '#profile-edit',
  screen: () => import('./ProfileEditScreen.vue'),
  transition: 'overlay:up',
});

export const addAllergyView = defineView({
  viewId: 4,
  elementId: '#profile-add-allergy',
  screen: () => import('./allergies/AddAllergyScreen.vue'),
  transition: 'overlay:up',
});

export const itemsMultiselectView = defineView({
  viewId: 'profileItemsMultiselectView',
  elementId: '#profile-items-multiselect',
  screen: () => import('./items/ItemsMultiselectScreen.vue'),
  transition: 'slide:left',
});
