import { defineView } from '../../../shell/navigation/view-service';

const screen = () => import('./TypeformScreen.vue');

export const typeformView = defineView({
  viewId: Symbol('typeformView'),
  elementId: '#fill-typeform',
  screen,
});

/** the same for questions of the edition's own, which its styles know by this name */
export const searchTypeformView = defineView({
  viewId: Symbol('searchTypeform'),
  elementId: '#form-typeform',
  screen,
});
