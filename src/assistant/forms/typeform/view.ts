import { defineView } from '../../../shell/navigation/view-service';

const screen = () => import('./TypeformScreen.vue');

export const typeformView = defineView({
  viewId: Symbol('typeformView'),
  elementId: '#fill-typeform',
  screen,
});

/** View for an edition's own questions, with the same screen. The styles of the edition use this element id. */
export const searchTypeformView = defineView({
  viewId: Symbol('searchTypeform'),
  elementId: '#form-typeform',
  screen,
});
