import { watch } from 'vue';
import { Backoff } from '../../shell/helpers/backoff';
import type { Services } from '../../shell/services';
import type { CallViewModel } from '../screen/call-view-model';
import { followCall, type NextCall } from './follow-call';

/** First delay in milliseconds before the conversation is read again. Each further delay is longer (backoff). */
const PAUSE = 2000;
/** Milliseconds after which a disconnected call ends if the user has signed out in another window. */
const PATIENCE = 8000;

/** Finds out whether the call has ended while the other participants are disconnected. A message in the conversation
 *  says that a call has ended, but the page may have missed it. So this function loads the new messages again and
 *  again, until none can be missing. */
export function lookForEnd(call: CallViewModel, services: Services, onNext: (next: NextCall) => void): () => void {
  const { appState, messageController, payloadQueue, reports, userStart } = services;
  const { messageService } = messageController;
  const { shareId } = call.thread;
  const pause = new Backoff(PAUSE);
  let since = 0;
  const isDue = () => (call.isBehind || !appState.isRunning) && !call.isCallRunning;
  const read = async () => {
    try {
      const messages = await messageService.getNewThreadMessages({ shareId });
      const open = messageController.getThreadViewModel();
      const isSeen = open?.thread?.shareId === shareId && open?.isInFront();
      // Loading the messages has marked them as seen on the service, so the service won't notify the user of them. If
      // the user doesn't have the conversation in front of them, the page therefore keeps the messages unread and shows
      // the notification itself.
      if (!isSeen && messageService.keepUnread(call.thread, messages)) payloadQueue.add({ type: 'message', shareId });
      if (!call.isInitialized()) return;
      call.isBehind = false;
      const next = followCall(messageService.getCachedThreadMessages({ shareId }) ?? messages, services);
      if (next) onNext(next);
    } catch (error) {
      reports.trackError(error);
    }
  };
  const look = async () => {
    if (!userStart.isKeyMissing) await read();
    // Normally, a message in the conversation tells this page that the call has ended. After a sign-out in another
    // window, the page can no longer read messages. It then ends the call by itself if the others were connected before
    // and have been gone for longer than `PATIENCE`.
    else if (call.connectionEstablished && performance.now() - since > PATIENCE) call.onEnded();
    if (call.isInitialized() && isDue()) void pause.wait().then(look);
  };
  const endings = [
    appState.bind('running', () => {
      call.isBehind = true;
    }),
    watch(
      isDue,
      (isDueNow) => {
        pause.reset();
        since = performance.now();
        if (isDueNow) void look();
      },
      { immediate: true },
    ),
    () => pause.stop(),
  ];
  // Returns a function that stops looking for the end.
  return () => {
    for (const end of endings) end();
  };
}
