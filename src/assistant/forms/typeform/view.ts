import { defineView } from '../../../shell/navigation/view-service';

const screen = () => import('./TypeformScreen.vue');

export const typeformView = defineView({
  viewId: Symbol('typeformView'),
  elementId: '#fill-typeform',
  screen,
});

/** The same screen for an edition's own questions. The styles of the edition use this element id. */
export const searchTypeformView = defineView({
  viewId: Symbol('searchTypeform'),
  elementId: '#form-typeform',
  screen,
});
