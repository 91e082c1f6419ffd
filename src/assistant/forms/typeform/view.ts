import { defineView } from '../../../shell/navigation/view-service';

export const typeformView = defineView({
  viewId: Symbol('typeformView'),
  elementId: '#fill-typeform',
  screen: () => import('./TypeformScreen.vue'),
});
