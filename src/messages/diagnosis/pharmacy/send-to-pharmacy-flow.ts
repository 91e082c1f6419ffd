import type { StoredShare } from '../../../doctors';
import { texts } from '../../../localization';
import type { RestServices } from '../../../shell/requests/rest-service';
import { serviceNow } from '../../../shell/requests/service-clock';
import type { Services } from '../../../shell/services';
import { isSameRecord } from '../../../shell/storage/is-same-record';
import type { PatientDetails, Prescription } from '../../model/conclusion';
import type { ThreadMessage } from '../../model/thread-message';
import { prescriptionOf } from '../../rules/conclusion';
import type { EnteredDetails } from '../details/prescription-patient-details-store';
import { PharmacyViews } from '../views';
import { SendToPharmacyViewModel } from './send-to-pharmacy-view-model';

const HOUR = 60 * 60_000;

interface Reply {
  message?: ThreadMessage;
  thread: StoredShare;
}

/** Conversation about an order, with the patient's details that the pharmacy has received. */
interface Order {
  thread: StoredShare;
  patientDetails?: PatientDetails;
}

/** Steps that send a prescription to the partner pharmacy. At the end, the conversation with the pharmacy opens. */
export class SendToPharmacyFlow {
  constructor(
    private readonly services: Services,
    private readonly prescription: Prescription,
    private readonly messageId: string,
  ) {}

  start(): void {
    this.services.viewService.navigateToView(PharmacyViews.pharmacyHelpView, {
      goOn: () => this.#askDetails(),
      openWebsite: (address: string) => this.services.links.openWrittenLink(address),
    });
  }

  #askDetails(): void {
    const { dialogs, loadingTool, viewService } = this.services;
    const form = new SendToPharmacyViewModel(this.services);
    form.bind('send', ({ patientDetails }) =>
      form.submit(async () => {
        const sending = loadingTool.guardSlowSave(this.send(patientDetails), texts.sending);
        const { patientDetails: arrived = patientDetails, thread } = await sending;
        if (!isSameRecord(arrived, patientDetails)) await dialogs.showMessage(texts.orderedBefore);
        return () => this.#openConversation(thread._id);
      }),
    );
    viewService.navigateToView(PharmacyViews.sendToPharmacyView, form);
  }

  /** Sends the order. The result can be the order of an earlier attempt with other `patientDetails`. */
  async send(patientDetails: EnteredDetails): Promise<Order> {
    const { messageController, recordSender, requests, server, shareService } = this.services;
    const { messageService } = messageController;
    const body = {
      prescription: { ...this.prescription, patientDetails },
      messageId: this.messageId,
      language: texts._language,
    };
    const order = await recordSender.send<string[], Order>({
      // Only the prescription's number identifies an order. Otherwise, corrected details of the patient would cause a
      // second order.
      what: ['pharmacy', this.prescription.prescriptionNo],
      lasts: Number.POSITIVE_INFINITY,
      // Searches for the order before it is sent, because another window, or this page before a reload, may have sent
      // it.
      isRepeated: true,
      before: async () => {
        // Returns the ids of the conversations in which `find` won't look for the order: those that are older than an
        // hour. Newer ones are searched, because an earlier attempt may have sent the order there.
        const isOld = ({ dateCreated }: StoredShare) => Date.parse(dateCreated!) < serviceNow() - HOUR;
        return (await shareService.getKnownShares()).filter(isOld).map(({ _id }) => _id);
      },
      send: async () => {
        const reply = await requests.postJSON<Reply>('prescriptionToPharmacy', body, { addPrivateKey: true });
        if (reply.message) messageService.addDbMessage(reply.message);
        return { thread: reply.thread, patientDetails };
      },
      find: (known) => this.#find(server, known),
    });
    messageService.addDbThread(order.thread);
    return order;
  }

  async #find({ message, share }: RestServices, known: string[]): Promise<Order | undefined> {
    const threads = (await share.getAll()) as StoredShare[];
    for (const thread of threads.filter(({ _id, isCustomRequest }) => isCustomRequest && !known.includes(_id))) {
      const prescriptions = (await message.getWhere({ shareId: thread._id })).map(prescriptionOf);
      const own = prescriptions.find((one) => one?.prescriptionNo === this.prescription.prescriptionNo);
      if (own) return { thread, patientDetails: own.patientDetails };
    }
  }

  async #openConversation(shareId: string): Promise<void> {
    const { messageController, navigation, viewService } = this.services;
    // If the patient has left this step, the conversation doesn't open.
    if (viewService.getCurrentViewId() !== PharmacyViews.sendToPharmacyView.viewId) return;
    await navigation.goBackToFirstAndWait();
    await messageController.openThreadView(shareId);
  }
}
