/*
 * Lets a conversation create its group part from its view model and the services.
 */
import type { ThreadExtension } from '../model/thread-part';
import { GroupChats } from './group-chats';

export const groupChats: ThreadExtension = {
  create: (viewModel, services) => new GroupChats(viewModel, services),
};
