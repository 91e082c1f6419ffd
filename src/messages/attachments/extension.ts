/*
 * Plugs the sending of documents into a conversation. `create` makes a new ThreadAttachImage for
 * the given view model, and the blocks place its components around the messages and buttons.
 */
import type { ThreadExtension } from '../model/thread-part';
import AttachButtons from './AttachButtons.vue';
import LargeImagesCard from './LargeImagesCard.vue';
import OutgoingMessages from './outgoing/OutgoingMessages.vue';
import { ThreadAttachImage } from './thread-attach-image';

export const threadAttachImage: ThreadExtension = {
  create: (viewModel, services) => new ThreadAttachImage(viewModel, services),
  blocks: [
    { place: 'before', component: LargeImagesCard },
    { place: 'after', component: OutgoingMessages },
    { place: 'buttons', component: AttachButtons },
  ],
};
