import type { PatientThreadViewModel, ThreadPart } from '../../../messages';
import { getUserEmail } from '../../../shell/helpers/email';
import type { Services } from '../../../shell/services';
import { stored } from '../../../shell/storage/keys';
import { normalEmail, problemOfEmail, saveNotifications } from '../update-notifications';

interface Members {
  showSuggestNotifyByEmail: boolean;
  suggestNotify_email: string;
  /** address that was refused, and the reason */
  suggestNotify_problem: { email: string; text: string };
  suggestNotify_set(): Promise<void>;
  suggestNotify_discard(): void;
  suggestNotify_later(): void;
}

declare module '../../../messages/conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {
    suggestNotify: SuggestNotifyService;
  }
}

type Thread = Pick<PatientThreadViewModel, 'allowNewMessage' | keyof Members>;

/** Offers e-mails about unread messages to patients who don't receive such e-mails yet. Not needed in the phone's
 *  application, which has notifications of its own. */
export class SuggestNotifyService implements ThreadPart {
  readonly members: Members = {
    showSuggestNotifyByEmail: false,
    suggestNotify_email: '',
    suggestNotify_problem: { email: '', text: '' },
    suggestNotify_set: () => this.#turnOn(),
    suggestNotify_discard: () => {
      stored.suggestNotifyByEmailDiscarded.write('true');
      this.#hide();
    },
    suggestNotify_later: () => this.#hide(),
  };
  #isOffered = false;
  #isSaving = false;
  /** e-mail addresses that this card has sent to the service, even if the request failed */
  readonly #sent = new Set<string | undefined>();

  constructor(
    private readonly thread: Thread,
    private readonly services: Pick<
      Services,
      'dialogs' | 'loadingTool' | 'page' | 'profileService' | 'reports' | 'user'
    >,
  ) {}

  onThread(): void {
    const { page, reports, user } = this.services;
    if (page.isNativeShell || user.isShare || this.#isOffered || stored.suggestNotifyByEmailDiscarded.read() === 'true')
      return;
    this.#offer().catch((error) => reports.trackError(error));
  }

  /** Offers e-mail notifications, once each time that a conversation is opened. */
  async #offer(): Promise<void> {
    const profile = await this.services.profileService.parentProfile();
    if (!profile?._id || profile.notifyByEmail || this.#isOffered || !this.thread.allowNewMessage) return;
    this.#isOffered = true;
    this.thread.suggestNotify_email = getUserEmail();
    this.thread.showSuggestNotifyByEmail = true;
  }

  async #turnOn(): Promise<void> {
    const { dialogs, loadingTool } = this.services;
    const email = this.thread.suggestNotify_email;
    const text = problemOfEmail(email);
    this.thread.suggestNotify_problem = { email, text };
    if (text || this.#isSaving) return;
    this.#isSaving = true;
    try {
      await loadingTool.guardSlowSave(this.#save(normalEmail(email)));
      this.#hide();
    } catch (error) {
      void dialogs.showMessage(error);
    }
    this.#isSaving = false;
  }

  async #save(notificationEmail: string): Promise<void> {
    const stored = await this.services.profileService.readParentProfile();
    // Keeps an address that wasn't sent from here, because the patient has chosen it in the settings or on another
    // device.
    if (stored.notifyByEmail && !this.#sent.has(stored.notificationEmail)) return;
    this.#sent.add(notificationEmail);
    await saveNotifications(this.services, { notifyByEmail: true, notificationEmail }, stored);
  }

  #hide(): void {
    this.thread.showSuggestNotifyByEmail = false;
  }
}
