/*
 * Defines the waiting room's view, whose screen is imported only when `screen` is called.
 */
import { defineView } from '../../shell/navigation/view-service';

export const waitingRoomView = defineView({
  viewId: Symbol('waitingRoom'),
  elementId: '#waiting-room',
  screen: () => import('./WaitingRoomScreen.vue'),
  transition: 'overlay:up',
});
