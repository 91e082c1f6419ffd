import { texts } from '../../localization';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import type { SectionModules } from '../../shell/navigation/module-registry';
import { openSection } from '../../shell/navigation/open-section';
import type { Services } from '../../shell/services';
import { parseAddress } from '../../toolkit/parse-address';
import type { OrdavioPageMessage } from '../model/page-message';
import { openPaymentPage } from '../open-page';

/** What the partner's pages ask of the application beside their own frame. */
export class PageRequests {
  constructor(private readonly services: Services) {}

  /** An edition may pay in its own way. */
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

  /** The address ends in the doctor's code. */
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
