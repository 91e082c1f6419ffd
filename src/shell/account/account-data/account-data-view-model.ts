import { config } from '../../../config';
import { texts } from '../../../localization';
import { ViewModel } from '../../../toolkit';
import { isMailAddress } from '../../helpers/mail-address';
import { asOffline } from '../../requests/request-error';
import type { AccountServices } from '../account-actions';
import { endAccount } from './end-account';

interface ExportReply {
  /** true if the request was refused, because the last export is too recent */
  err?: boolean;
  /** hours until the next export is possible */
  diff?: number;
}

export class AccountDataViewModel extends ViewModel {
  email = '';
  /** error text for the e-mail address */
  problem = '';
  readonly deleteAccountButtonVisible = !config.featuresConfig.disableDeleteData;
  /** True while a dialog asks the user to type a phrase that confirms the deletion of the account. */
  isPhraseAsked = false;
  confirmInput = '';
  #isSending = false;

  constructor(private readonly services: AccountServices) {
    super();
  }

  validateEmail(text: string): boolean {
    return isMailAddress(text);
  }

  async sendExportLink(): Promise<void> {
    const { dialogs, navigation, requests } = this.services;
    this.problem = this.validateEmail(this.email) ? '' : texts.enteredEmailInvalid;
    if (this.problem) return;
    // Ignores a second press. The service would refuse the second request, and the user would think that both have
    // failed.
    if (this.#isSending) return;
    this.#isSending = true;
    const query = new URLSearchParams({ lang: texts._language, email: this.email });
    const request = requests.getJSON<ExportReply>(`requestExport?${query}`, { addPrivateKey: true });
    try {
      await navigation.guardSlowPromise(request);
      const { err, diff } = await request;
      const unit = diff === 1 ? texts.hour : texts.hours;
      if (err) void dialogs.showMessage(`${texts.exportRequestInProg} ${diff} ${unit}`);
      else void dialogs.showMessage(texts.exportSuccessful, undefined, { title: texts.accountData });
    } catch (error) {
      void dialogs.showMessage(asOffline(error));
    } finally {
      this.#isSending = false;
    }
  }

  async deleteAccount(): Promise<void> {
    const { deleteAcc: message, confirmDeleteButtons: confirmButtons } = texts;
    if (await this.services.dialogs.showConfirmWithOptions({ message, confirmButtons })) this.#askPhrase();
  }

  cancel(): void {
    this.isPhraseAsked = false;
  }

  async confirm(): Promise<void> {
    this.isPhraseAsked = false;
    if (this.confirmInput === texts.deletePhrase) return endAccount(this.services);
    await this.services.dialogs.showMessage(texts.controlPhraseWrong);
    this.#askPhrase();
  }

  #askPhrase(): void {
    this.confirmInput = '';
    this.isPhraseAsked = true;
  }
}
