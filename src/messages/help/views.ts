/*
 * Describes the help views, whose screens are imported on demand. `Symbol()` gives a new value
 * with each call, so an id can be matched only through the exported constant, not by writing the
 * same description again.
 */
import { defineView } from '../../shell/navigation/view-service';

/** Views that explain conversations and cases before the patient starts one. */
export const messagesHelpView = defineView({
  viewId: Symbol('messagesHelp'),
  elementId: '#messages-help',
  screen: () => import('./MessagesHelpScreen.vue'),
  transition: 'slide:left',
});

export const sendCaseHelpView = defineView({
  viewId: Symbol('sendCaseHelp'),
  elementId: '#send-case-help',
  screen: () => import('./SendCaseHelpScreen.vue'),
  transition: 'slide:left',
});

export const ourDoctorsView = defineView({
  viewId: Symbol('ourDoctors'),
  elementId: '#our-doctors',
  screen: () => import('./OurDoctorsScreen.vue'),
  transition: 'slide:left',
});
