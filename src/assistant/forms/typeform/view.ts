import { defineView } from '../../../shell/navigation/view-service';

const screen = () => import('./TypeformScreen.vue');

export const typeformView = defineView({
  viewId: Symbol('typeformView'),
  elementId: '#fill-typeform',
  screen,
});

/** View for the questions that are asked before the search for a doctor. It has the same screen as `typeformView`, but
 *  an element id of its own, which the styles of clinics' editions use. */
export const searchTypeformView = defineView({
  viewId: Symbol('searchTypeform'),
  elementId: '#form-typeform',
  screen,
});
