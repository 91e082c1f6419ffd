import { DataVisibility } from '../../doctors';
import { EarlierTry } from '../../shell/requests/earlier-try';
import type { Kind } from './played-page';

const VISIBILITY = [DataVisibility.All, DataVisibility.Period, DataVisibility.None];

/** Simulates patients who send new cases. If sending fails, the patient may change the urgency and the visibility, and
 *  then sends the same case again. In the end, the service must have stored the urgency and the visibility of the last
 *  attempt. */
export const playedCase: Kind = {
  name: 'case',
  stored: ({ messages, shares }) =>
    messages.map(({ message, shareId }) => {
      const share = shares.find(({ _id }) => _id === shareId)!;
      return [share.childId, message, share.requestUrgent, share.dataVisibilityType].join();
    }),
  begin({ messages }, number) {
    const form = {};
    const childId = number % 2 ? 'sofie' : 'martha';
    let presses = 0;
    return async (messageText) => {
      // Changes the urgency and the visibility only at every second attempt, so that some attempts repeat the same
      // case.
      const choice = Math.floor(++presses / 2);
      const [urgent, dataVisibilityType] = [choice % 2 === 1, VISIBILITY[choice % 3]];
      const caseData = { childId, dataVisibilityType, isPaymentOrder: true, urgent };
      const { message } = await messages
        .addNewMessage({ otherParticipant: {}, messageText, caseData, form })
        .catch((error) => {
          if (error instanceof EarlierTry) return error.record as { message: string };
          throw error;
        });
      return [childId, message, urgent, dataVisibilityType].join();
    };
  },
};
