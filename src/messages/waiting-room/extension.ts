/*
 * Adds the call buttons to a conversation's bar, and creates a `WaitingRoomService` for the given
 * view model.
 */
import type { ThreadExtension } from '../model/thread-part';
import CallButtons from './CallButtons.vue';
import { WaitingRoomService } from './waiting-room-service';

export const waitingRoomService: ThreadExtension = {
  create: (viewModel, services) => new WaitingRoomService(viewModel, services),
  blocks: [{ place: 'bar', component: CallButtons }],
};
