import type { ThreadMessage, ThreadRecord } from '../../messages';
import type { Services } from '../../shell/services';

/** The conversation was read for its call, and not shown. Of what it had when the user answered, older messages that only this
 *  device lacks were read on another one. Answers whether anybody has written since. */
export function keepUnseen(
  news: ThreadMessage[],
  thread: ThreadRecord,
  { messageController }: Pick<Services, 'messageController'>,
): boolean {
  const { messageService } = messageController;
  const received = news.filter(({ isOutgoing }) => !isOutgoing).reverse();
  const isLater = ({ date }: ThreadMessage) => Date.parse(date) > Number(thread.lastMessageDate);
  const known = received.filter((message) => !isLater(message));
  messageService.keepUnread(thread, known.slice(0, thread.unreadMessages));
  return messageService.keepUnread(thread, received.filter(isLater));
}
