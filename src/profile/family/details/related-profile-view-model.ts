import { format, texts } from '../../../localization';
import { isDenied } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import { plainCopy, type SheetAction, ViewModel } from '../../../toolkit';
import type { RelatedRow } from '../relatives';

/** Time in milliseconds for which the screen confirms that the invitation was sent. */
const SENT_TIME = 5000;

/** View model of a relative who has an account of their own, or an invitation to one. */
export class RelatedProfileViewModel extends ViewModel {
  sendAgainVisible = true;

  constructor(
    private readonly services: Pick<Services, 'dialogs' | 'familyService' | 'reports' | 'viewService'>,
    readonly profile: RelatedRow,
  ) {
    super();
  }

  get memberActions(): SheetAction[] {
    if (this.profile.isUserDependentOnMember) return [];
    return [{ id: 'delete', text: texts.delete, cssClass: 'alert-text', callback: () => void this.remove() }];
  }

  get note(): string {
    return format(texts.alreadyHaveAccText, this.profile.fullName || texts.anonymous);
  }

  async sendAgain(): Promise<void> {
    const { dialogs, familyService, reports } = this.services;
    try {
      await familyService.sendInvitationAgain(this.profile.invitation.email);
    } catch (error) {
      reports.trackError(error);
      if (isDenied(error)) await this.#followRefusal(error);
      else void dialogs.showMessage(error);
      return;
    }
    this.sendAgainVisible = false;
    this.track(() => {
      const timer = setTimeout(() => {
        this.sendAgainVisible = true;
      }, SENT_TIME);
      return () => clearTimeout(timer);
    });
  }

  /** Shows why an invitation couldn't be sent, and reads the family again. Another device may have cancelled the
   *  invitation, or the relative may have accepted it. */
  async #followRefusal(error: unknown): Promise<void> {
    const { dialogs, familyService, viewService } = this.services;
    familyService.followFamily();
    await dialogs.showMessage(error);
    viewService.leave(this);
  }

  async remove(): Promise<void> {
    const { familyService, viewService } = this.services;
    if (await familyService.remove(plainCopy(this.profile))) viewService.leave(this);
  }
}
