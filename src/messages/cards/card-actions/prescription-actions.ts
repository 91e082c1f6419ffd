import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { Conclusion } from '../../model/conclusion';
import type { PreparedMessage } from '../../model/prepared-message';
import type { ThreadPart } from '../../model/thread-part';
import { actionsOf, type CardAction, isOffered } from './card-action';

/** Press on an action button. The card may be drawn by the application or by a clinic's template. */
interface ActionPress {
  data: PreparedMessage;
  /** Pressed element. Its attributes `data-action_index` and `data-action_type` identify the action. */
  button: HTMLElement;
}

interface Members {
  onMessageCardActionClick(press: ActionPress): void;
}

declare module '../../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {}
}

/** Global object in which a clinic's script defines its buttons. The script may change them at any time, so they are
 *  read for each card. */
type ClientApi = {
  VemoraPatientApp?: {
    UIConfig?: { conclusionsUIConfig?: { prescriptionsUIConfig?: { prescriptionActions?: CardAction[] } } };
  };
};
const ofEdition = () =>
  (globalThis as ClientApi).VemoraPatientApp?.UIConfig?.conclusionsUIConfig?.prescriptionsUIConfig
    ?.prescriptionActions ?? [];

/** Adds a clinic's own buttons to prescriptions, for example to order at the clinic's pharmacy. */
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
