import type { ThreadMessage, ThreadRecord } from '../../messages';
import type { Services } from '../../shell/services';
import { findActiveCall, mayRun } from './active-call';

/** Leads to the conversation in which somebody calls. The patient has read so before the page was loaded anew, and no notice
 *  tells of it again. */
export async function returnToCaller(services: Services): Promise<void> {
  const { messageController, sectionService } = services;
  for (const thread of await messageController.messageService.getAllThreads())
    if (await isCalled(thread, services)) {
      // Whoever has gone on isn't taken back.
      if (sectionService.getCurrentSectionView() === '#tabstrip-messages') await messageController.openThread(thread);
      return;
    }
}

async function isCalled(thread: ThreadRecord, { messageController, serviceClock }: Services): Promise<boolean> {
  const { messageService } = messageController;
  const { lastMessageDate, unreadMessages } = thread;
  // Whatever is read counts as seen. What isn't has its mark in the list.
  if (unreadMessages || !lastMessageDate || !mayRun(lastMessageDate.getTime(), serviceClock)) return false;
  const findCall = (messages: ThreadMessage[]) => {
    const call = findActiveCall(messages, serviceClock);
    return call?.callConnected ? undefined : call;
  };
  const known = findCall(messageService.getCachedThreadMessages(thread) ?? []);
  if (!known) return false;
  // It may have ended since, or was answered on another device. Without an answer nobody is kept from the doctor.
  const since = new Date(Date.parse(known.date) - 1);
  const messages = await messageService.getNewThreadMessages(thread, since).catch(() => [known]);
  return Boolean(findCall(messages));
}
