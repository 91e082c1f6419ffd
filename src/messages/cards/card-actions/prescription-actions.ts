import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { Conclusion } from '../../model/conclusion';
import type { PreparedMessage } from '../../model/prepared-message';
import type { ThreadPart } from '../../model/thread-part';
import { actionsOf, type CardAction, isOffered } from './card-action';

/** A press on such a button, in a card of ours or of an edition. */
interface ActionPress {
  data: PreparedMessage;
  /** says in its data which action it is */
  button: HTMLElement;
}

interface Members {
  onMessageCardActionClick(press: ActionPress): void;
}

declare module '../../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {}
}

/** Scripts of editions change it at any time, so it is read for each card. */
type ClientApi = {
  VemoraPatientApp?: {
    UIConfig?: { conclusionsUIConfig?: { prescriptionsUIConfig?: { prescriptionActions?: CardAction[] } } };
  };
};
const ofEdition = () =>
  (globalThis as ClientApi).VemoraPatientApp?.UIConfig?.conclusionsUIConfig?.prescriptionsUIConfig
    ?.prescriptionActions ?? [];

/** Editions offer more for prescriptions, such as an order at their own pharmacy. */
export class PrescriptionActions implements ThreadPart {
  readonly members: Members = {
    onMessageCardActionClick: (press) => {
      const { action_index: index, action_type: type } = press.button.dataset;
      const action = actionsOf(press.data, type)[Number(index)];
      if (action?.onClick) action.onClick(press, press.data, this.thread.thread!);
      else console.warn(`Action or onClick method not found, action index: ${index}`);
    },
  };

  constructor(private readonly thread: Pick<PatientThreadViewModel, 'thread'>) {}

  onCard(card: PreparedMessage): void {
    const { conclusion } = card.originalMessage;
    if (!(conclusion as Conclusion | undefined)?.prescription) return;
    card.prescriptionActions = ofEdition().filter((action) => isOffered(action, card));
  }
}
