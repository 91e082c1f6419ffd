import { texts } from '../../localization';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import type { SectionModules } from '../../shell/navigation/module-registry';
import { openSection } from '../../shell/navigation/open-section';
import type { Services } from '../../shell/services';
import { parseAddress } from '../../toolkit/parse-address';
import type { OrdavioPageMessage } from '../model/page-message';
import { openPaymentPage } from '../open-page';

/** Handles requests of the booking partner's pages that concern other parts of the application. */
export class PageRequests {
  constructor(private readonly services: Services) {}

  /** Opens the payment page, unless a script of the clinic handles the payment. */
  pay(data: OrdavioPageMessage<'ordavioPaymentRequested'>): void {
    const request = { data, handled: false };
    WhiteLabelEventEmitter.Get().trigger('ordavio.ordavioPaymentRequested', request);
    if (!request.handled) openPaymentPage(this.services, data.paymentUrl);
  }

  async openConversation(address = ''): Promise<void> {
    const appointment = parseAddress(address)?.searchParams.get('appointment_id');
    if (appointment) await this.#goOnInMessages((messages) => messages.openShareByAppointmentId(appointment));
    else void this.services.dialogs.showMessage(texts.generalError);
  }

  /** Opens a conversation with the doctor whose code is at the end of the address. */
  async writeToDoctor(address = ''): Promise<void> {
    const code = /[^/]*$/.exec(address)![0];
    if (code) await this.#goOnInMessages((messages) => messages.loadDoctorByCode(code, true));
  }

  async #goOnInMessages(way: (messages: SectionModules['messages']) => Promise<unknown>): Promise<void> {
    const { dialogs, moduleService, navigation } = this.services;
    try {
      await openSection(this.services, 'messages', () =>
        navigation.guardSlowPromise(way(moduleService.getModuleByName('messages')!)),
      );
    } catch (error) {
      void dialogs.showMessage(error);
    }
  }
}
