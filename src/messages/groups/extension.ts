import type { ThreadExtension } from '../model/thread-part';
import GroupHead from './GroupHead.vue';
import { GroupChats } from './group-chats';

export const groupsExtension: ThreadExtension = {
  create: (viewModel, services) => new GroupChats(viewModel, services),
  blocks: [{ place: 'before', component: GroupHead }],
};
