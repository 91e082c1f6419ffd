/*
 * Defines the view for attaching an image; its component is imported only when `screen` is called.
 */
import { defineView } from '../../shell/navigation/view-service';

export const attachImageView = defineView({
  viewId: Symbol('attachImage'),
  elementId: '#attach-image',
  screen: () => import('./AttachImageScreen.vue'),
  transition: 'overlay:up',
});
