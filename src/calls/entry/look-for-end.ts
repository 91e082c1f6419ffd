import { watch } from 'vue';
import type { ThreadMessage } from '../../messages';
import type { Services } from '../../shell/services';
import type { CallViewModel } from '../screen/call-view-model';
import { isCallStart } from './active-call';
import { followCall } from './follow-call';

/** after a failed read; each time twice as long */
const [PAUSE, LONGEST_PAUSE] = [2000, 60_000];

const isText = (message: ThreadMessage): boolean =>
  !message.isOutgoing && !message.callRequestEnd && !isCallStart(message);

/** With the line the news is lost that a call is over, and the camera would stay on for nobody. So its conversation is read
 *  after that, and again after a failure. As long as the others are there the call isn't over: what is read counts as seen.
 *  Answers the function that ends it. */
export function lookForEnd(call: CallViewModel, services: Services): () => void {
  const { appState, messageController, reports } = services;
  const { shareId } = call.thread;
  let pause = PAUSE;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const look = async () => {
    const { messageService } = messageController;
    call.isBehind = false;
    try {
      const messages = await messageService.getNewThreadMessages({ shareId });
      if (!call.isInitialized()) return;
      pause = PAUSE;
      const isShown = messageController.getThreadViewModel()?.thread?.shareId === shareId;
      // Nobody was told of them.
      if (!isShown && messages.some(isText)) void messageController.processPendingMessage({ type: 'message', shareId });
      followCall(messageService.getCachedThreadMessages({ shareId }) ?? messages, services);
    } catch (error) {
      reports.trackError(error);
      timer = setTimeout(() => {
        call.isBehind = true;
      }, pause);
      pause = Math.min(pause * 2, LONGEST_PAUSE);
    }
  };
  const endings = [
    appState.bind('running', () => {
      call.isBehind = true;
    }),
    watch(
      () => call.isBehind && !call.isCallRunning,
      (isDue) => isDue && void look(),
    ),
    () => clearTimeout(timer),
  ];
  return () => {
    for (const end of endings) end();
  };
}
