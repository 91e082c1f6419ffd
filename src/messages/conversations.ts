/*
 * Lets cards and other screens reach the controller of the `messages` module through the few calls
 * that they need, without importing its class.
 */
import type { Share } from '../doctors';
import type { Services } from '../shell/services';
import type { ThreadMessage } from './model/thread-message';
import type { ThreadRecord } from './model/thread-record';

/** What cards and the screens behind them ask of the section's controller. */
export interface Conversations {
  messageService: {
    addDbMessage(message: ThreadMessage): void;
    addDbThread(share: Share): ThreadRecord;
    getThread(owner: { shareId: string }): Promise<ThreadRecord | undefined>;
  };
  openThreadView(shareId: string): unknown;
  refreshThreadView(shareId: string, options?: { forceRefreshThread?: boolean }): unknown;
}

/**
 * `as unknown as` switches off the type check here, so a method renamed in the controller must
 * also be renamed in `Conversations`, or calls fail at run time.
 */
export const conversations = ({ moduleService }: Pick<Services, 'moduleService'>): Conversations =>
  (
    moduleService.getModuleByName('messages') as unknown as { getMessageController(): Conversations }
  ).getMessageController();
