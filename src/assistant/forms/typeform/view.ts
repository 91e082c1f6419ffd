import { defineView } from '../../../shell/navigation/view-service';

const screen = () => import('./TypeformScreen.vue');

export const typeformView = defineView({
  viewId: Symbol('typeformView'),
  elementId: '#fill-typeform',
  screen,
});

/** View for the questions that are asked before the search for a doctor. */
export const searchTypeformView = defineView({
  viewId: Symbol('searchTypeform'),
  // Styles of clinics' editions use this id.
  elementId: '#form-typeform',
  screen,
});
