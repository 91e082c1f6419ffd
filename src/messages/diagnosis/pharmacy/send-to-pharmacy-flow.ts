import type { StoredShare } from '../../../doctors';
import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import type { Prescription } from '../../model/conclusion';
import type { ThreadMessage } from '../../model/thread-message';
import { prescriptionOf } from '../../rules/conclusion';
import type { EnteredDetails } from '../details/prescription-patient-details-store';
import { PharmacyViews } from '../views';
import { SendToPharmacyViewModel } from './send-to-pharmacy-view-model';

interface Reply {
  message?: ThreadMessage;
  thread: StoredShare;
}

/** Takes a prescription to the partner pharmacy. It ends in a conversation with somebody there. */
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
    const { navigation, viewService } = this.services;
    const form = new SendToPharmacyViewModel(this.services);
    form.bind('send', ({ patientDetails }) =>
      form.submit(async () => {
        const sending = this.#send(patientDetails);
        await navigation.guardSlowPromise(sending);
        const shareId = await sending;
        return () => this.#openConversation(shareId);
      }),
    );
    viewService.navigateToView(PharmacyViews.sendToPharmacyView, form);
  }

  /** The conversation is in the list even if the patient doesn't wait for it. */
  async #send(patientDetails: EnteredDetails): Promise<string> {
    const body = {
      prescription: { ...this.prescription, patientDetails },
      messageId: this.messageId,
      language: texts._language,
    };
    const { messageController, recordSender, requests, server, shareService } = this.services;
    const { messageService } = messageController;
    const thread = await recordSender.addToList({
      what: ['pharmacy', body],
      known: () => shareService.getKnownShares(),
      send: async () => {
        const reply = await requests.postJSON<Reply>('prescriptionToPharmacy', body, { addPrivateKey: true });
        if (reply.message) messageService.addDbMessage(reply.message);
        return reply.thread;
      },
      read: async () => (await server.share.getAll()) as StoredShare[],
      isWanted: async ({ _id, isCustomRequest }) => {
        const messages = isCustomRequest ? await server.message.getWhere({ shareId: _id }) : [];
        return messages.some((message) => prescriptionOf(message)?.prescriptionNo === this.prescription.prescriptionNo);
      },
    });
    messageService.addDbThread(thread);
    return thread._id;
  }

  async #openConversation(shareId: string): Promise<void> {
    const { messageController, navigation, viewService } = this.services;
    // Who has gone to another section isn't taken back.
    if (viewService.getCurrentViewId() !== PharmacyViews.sendToPharmacyView.viewId) return;
    await navigation.goBackToFirstAndWait();
    await messageController.openThreadView(shareId);
  }
}
