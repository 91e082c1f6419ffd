/*
 * Defines the view for the voice message help; its component is imported only when `screen` is
 * called.
 */
import { defineView } from '../../../shell/navigation/view-service';

export const attachAudioHelpView = defineView({
  viewId: 'attachAudioHelp',
  elementId: '#attach-audio-help',
  screen: () => import('./AttachAudioHelpScreen.vue'),
  transition: 'slide:left',
});
