import { watch } from 'vue';
import type { ThreadMessage } from '../../messages';
import type { Services } from '../../shell/services';
import type { CallViewModel } from '../screen/call-view-model';
import { isCallStart } from './active-call';
import { followCall } from './follow-call';

/** before the conversation is read again; each time twice as long */
const [PAUSE, LONGEST_PAUSE] = [2000, 60_000];
/** The others may have lost the line for a moment. */
const PATIENCE = 8000;

const isText = (message: ThreadMessage): boolean =>
  !message.isOutgoing && !message.callRequestEnd && !isCallStart(message);

/** The news that a call is over is lost with the line, and comes to no page in the background: the camera would stay on for
 *  nobody. So the conversation is read then, until it is known. As long as the others are there the call isn't over, and
 *  what is read counts as seen. Answers the function that ends it. */
export function lookForEnd(call: CallViewModel, services: Services): () => void {
  const { appState, messageController, reports, userStart } = services;
  const { shareId } = call.thread;
  let pause = PAUSE;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const isDue = () => (call.isBehind || !appState.isRunning) && !call.isCallRunning;
  const read = async () => {
    const { messageService } = messageController;
    try {
      const messages = await messageService.getNewThreadMessages({ shareId });
      if (!call.isInitialized()) return;
      call.isBehind = false;
      const isShown = messageController.getThreadViewModel()?.thread?.shareId === shareId;
      // Nobody was told of them.
      if (!isShown && messages.some(isText)) void messageController.processPendingMessage({ type: 'message', shareId });
      followCall(messageService.getCachedThreadMessages({ shareId }) ?? messages, services);
    } catch (error) {
      reports.trackError(error);
    }
  };
  const look = async () => {
    // Whoever has signed out in another window may read nothing: for them the call ends with the doctor's leaving.
    if (!userStart.isKeyMissing) await read();
    else if (call.connectionEstablished && pause > PATIENCE) call.onEnded();
    clearTimeout(timer);
    if (!call.isInitialized() || !isDue()) return;
    timer = setTimeout(() => void look(), pause);
    pause = Math.min(pause * 2, LONGEST_PAUSE);
  };
  const endings = [
    appState.bind('running', () => {
      call.isBehind = true;
    }),
    watch(isDue, (isDueNow) => {
      clearTimeout(timer);
      pause = PAUSE;
      if (isDueNow) void look();
    }),
    () => clearTimeout(timer),
  ];
  return () => {
    for (const end of endings) end();
  };
}
