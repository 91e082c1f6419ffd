/*
 * Holds the feedback form's state and sends its text with an e-mail address. Checks run in order,
 * address first, then text, a running request and the connection, so a wrong address is reported
 * even when the text is empty.
 */
import { config } from '../../../config';
import { texts } from '../../../localization';
import { ViewModel } from '../../../toolkit';
import { containsEmail } from '../../helpers/email';
import { asOffline } from '../../requests/request-error';
import type { ShellServices } from '../../services';

export class FeedbackViewModel extends ViewModel {
  text = '';
  isFeedbackSent = false;
  /** error text for the e-mail address */
  problem = '';
  loading = false;

  constructor(
    private readonly services: Pick<ShellServices, 'dialogs' | 'navigation' | 'server'>,
    public email: string,
  ) {
    super();
  }

  hasUnsavedChanges(): boolean {
    // Text that is only spaces doesn't count as unsaved, and `onSendFeedback` doesn't send it
    // either.
    return !this.isFeedbackSent && Boolean(this.text.trim());
  }

  async onSendFeedback(): Promise<void> {
    const { dialogs, navigation, server } = this.services;
    const hash = this.email.trim().toLowerCase();
    this.problem = '';
    // Elsewhere the address is optional, and an empty one is sent as it is.
    if (!hash && config.isWhiteLabel) this.problem = texts.emptyEmail;
    if (hash && !containsEmail(hash)) this.problem = texts.enteredEmailInvalid;
    if (this.problem) return;
    const text = this.text.trim();
    if (!text || this.loading || dialogs.checkForOffline()) return;
    this.loading = true;
    try {
      await navigation.guardSlowPromise(server.feedback.add({ hash, text }));
      this.isFeedbackSent = true;
    } catch (error) {
      void dialogs.showMessage(asOffline(error));
    } finally {
      this.loading = false;
    }
  }
}
