import type { ThreadRecord } from '../../messages';
import type { Services } from '../../shell/services';
import { findActiveCall, mayRun } from './active-call';

/** Leads to the conversation in which somebody calls. The patient has read so before the page was loaded anew, and no notice
 *  tells of it again. It goes by what is known with the list: a late answer would take them from what they have begun there,
 *  and whatever is read counts as seen. */
export async function returnToCaller(services: Services): Promise<void> {
  const { messageController, sectionService } = services;
  const threads = await messageController.messageService.getAllThreads();
  const thread = threads.find((one) => isCalled(one, services));
  // Whoever has gone on isn't taken back.
  if (thread && sectionService.getCurrentSectionView() === '#tabstrip-messages')
    await messageController.openThread(thread);
}

function isCalled(thread: ThreadRecord, { messageController, serviceClock }: Services): boolean {
  const { lastMessageDate, unreadMessages } = thread;
  // What isn't read has its mark in the list.
  if (unreadMessages || !lastMessageDate || !mayRun(lastMessageDate.getTime(), serviceClock)) return false;
  const messages = messageController.messageService.getCachedThreadMessages(thread) ?? [];
  // What has come since, or was read on another device, may be the end of the call.
  if (!messages.some(({ date }) => Date.parse(date) >= lastMessageDate.getTime())) return false;
  const call = findActiveCall(messages, serviceClock);
  return Boolean(call && !call.callConnected);
}
