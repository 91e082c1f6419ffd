/*
 * Defines the views for editing, creating and looking up treatments and medicines. Each view id is
 * a fresh symbol, equal only to itself, so code must take the id from these objects and can't
 * rebuild it from its text. Each `screen` is a function around a dynamic import, so defining a
 * view here doesn't load its component; calling the function does.
 */
import { defineView } from '../../shell/navigation/view-service';

export const TreatmentItemViews = {
  edit: defineView({
    viewId: Symbol('edit'),
    elementId: '#tabstrip-condition-treatment',
    screen: () => import('./item/TreatmentItemScreen.vue'),
    transition: 'slide:left',
    hasTabStrip: true,
  }),
};

/**
 * Shared by `setTreatment` and `editTreatment`, which also have the same element id and
 * transition, so only the view id tells them apart. Modules are cached after the first import, so
 * the second view reuses the loaded component.
 */
const details = () => import('./creator/TreatmentDetailsScreen.vue');

export const TreatmentCreatorViews = {
  /** form for a new item */
  setTreatment: defineView({
    viewId: Symbol('setTreatment'),
    elementId: '#create-treatment-details',
    screen: details,
    transition: 'slide:left',
  }),
  editTreatment: defineView({
    viewId: Symbol('editTreatment'),
    elementId: '#create-treatment-details',
    screen: details,
    transition: 'slide:left',
  }),
  setRepeat: defineView({
    viewId: Symbol('setRepeat'),
    elementId: '#treatment-repeat',
    screen: () => import('./creator/TreatmentRepeatScreen.vue'),
    transition: 'slide:left',
  }),
  setDates: defineView({
    viewId: Symbol('setDates'),
    elementId: '#treatment-set-dates',
    screen: () => import('./creator/TreatmentSetDatesScreen.vue'),
    transition: 'slide:left',
  }),
};

export const MedicineInfoViews = {
  showList: defineView({
    viewId: Symbol('showList'),
    elementId: '#tabstrip-condition-treatment-info',
    screen: () => import('./medicines/MedicineInfoListScreen.vue'),
    transition: 'slide:left',
    hasTabStrip: true,
  }),
  showInfo: defineView({
    viewId: Symbol('showInfo'),
    elementId: '#show-treatment-info',
    screen: () => import('./medicines/MedicineInfoScreen.vue'),
    transition: 'slide:left',
  }),
};

export const MedicineInteractionViews = {
  showInteractions: defineView({
    viewId: Symbol('showInteractions'),
    elementId: '#medical-interactions',
    screen: () => import('./medicines/MedicineInteractionsScreen.vue'),
    transition: 'slide:left',
  }),
};
