import { defineView } from '../../../shell/navigation/view-service';

const screen = () => import('./TypeformScreen.vue');

export const typeformView = defineView({
  viewId: Symbol('typeformView'),
  elementId: '#fill-typeform',
  screen,
});

/** View with the same screen as `typeformView`, for questions that a clinic's edition asks before a search. The styles
 *  of that edition use this element id. */
export const searchTypeformView = defineView({
  viewId: Symbol('searchTypeform'),
  elementId: '#form-typeform',
  screen,
});
