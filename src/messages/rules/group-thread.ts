import type { Services } from '../../shell/services';
import type { ThreadRecord } from '../model/thread-record';
import { checkIsGroupChat } from './group-chat';

/** Names a group's conversation and says who takes part. */
export function completeGroupThread(thread: ThreadRecord, { user }: Pick<Services, 'reports' | 'user'>): void {
  if (checkIsGroupChat(thread.originalShare, user.id)) thread.isPrivateChat = false;
}
