import { watch } from 'vue';
import { GrowingPause } from '../../shell/helpers/growing-pause';
import type { Services } from '../../shell/services';
import type { CallViewModel } from '../screen/call-view-model';
import { followCall, type NextCall } from './follow-call';

/** before the conversation is read again */
const PAUSE = 2000;
/** The others may have lost the line for a moment. */
const PATIENCE = 8000;

/** The news that a call is over is lost with the line, and comes to no page in the background: the camera would stay on for
 *  nobody. So the conversation is read then, until it is known. As long as the others are there the call isn't over. Answers
 *  the function that ends it. */
export function lookForEnd(call: CallViewModel, services: Services, onNext: (next: NextCall) => void): () => void {
  const { appState, messageController, payloadQueue, reports, userStart } = services;
  const { messageService } = messageController;
  const { shareId } = call.thread;
  const pause = new GrowingPause(PAUSE);
  let since = 0;
  const isDue = () => (call.isBehind || !appState.isRunning) && !call.isCallRunning;
  const read = async () => {
    try {
      const messages = await messageService.getNewThreadMessages({ shareId });
      const open = messageController.getThreadViewModel();
      const isSeen = open?.thread?.shareId === shareId && open?.isInFront();
      // Nobody was told of them.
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
    // Whoever has signed out in another window may read nothing: for them the call ends with the doctor's leaving.
    if (!userStart.isKeyMissing) await read();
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
  return () => {
    for (const end of endings) end();
  };
}
