/*
 * Defines the views that `ConditionCreatorService` opens: `add`, `details`, `setSymptoms` and
 * `setTreatments` in turn for a new condition, `addSymptom` and then `setSymptom` for a new
 * symptom.
 */
import { defineView } from '../../../shell/navigation/view-service';

/**
 * The import sits inside a function, so loading this module doesn't yet load the screen.
 */
const details = () => import('./DetailsScreen.vue');
const nameList = () => import('./NameListScreen.vue');
const name = () => import('./NameScreen.vue');

/**
 * The service closes a finished form by its number of steps, 4 for a condition and 2 for a
 * symptom, so a step added or removed here must change the counts passed to `leave` too.
 */
export const ConditionCreatorViews = {
  /** search for the name of a condition */
  add: defineView({
    viewId: Symbol('add'),
    elementId: '#create-condition',
    screen: name,
    transition: 'overlay:up',
  }),
  details: defineView({
    viewId: Symbol('details'),
    elementId: '#create-condition-details',
    screen: details,
    transition: 'slide:left',
  }),
  setSymptoms: defineView({
    viewId: Symbol('setSymptoms'),
    elementId: '#create-condition-symptoms',
    screen: nameList,
    transition: 'slide:left',
  }),
  setTreatments: defineView({
    viewId: Symbol('setTreatments'),
    elementId: '#create-condition-treatments',
    screen: nameList,
    transition: 'slide:left',
  }),
  addSymptom: defineView({
    viewId: Symbol('addSymptom'),
    elementId: '#create-condition-item',
    screen: name,
    transition: 'overlay:up',
  }),
  addTreatment: defineView({
    viewId: Symbol('addTreatment'),
    elementId: '#create-condition-item',
    screen: name,
    transition: 'overlay:up',
  }),
  /** form for the severity and start of a new symptom */
  setSymptom: defineView({
    viewId: Symbol('setSymptom'),
    elementId: '#create-symptom-details',
    screen: details,
    transition: 'slide:left',
  }),
};
