import { hasOwnChanges, type RecordForm, saveAndLeave } from '../../../shell/forms/record-form';
import { ScreenForm } from '../../../shell/forms/screen-form';
import { getUserEmail } from '../../../shell/helpers/email';
import type { BackReplacement } from '../../../shell/navigation/section-history';
import { offlineError } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import type { PatientProfile } from '../../model/patient-profile';
import {
  hasEmailNotification,
  type NotificationEntries,
  normalEmail,
  type PartnerFlags,
  problemOfEmail,
  saveNotifications,
} from '../update-notifications';

/** Which news reaches the patient outside the application, and where. */
export class NotificationSettingsViewModel
  extends ScreenForm<'accountActions' | 'profileService' | 'reports' | 'requests' | 'user'>
  implements RecordForm<NotificationEntries, PatientProfile>
{
  notifyByEmail = false;
  notificationEmail = '';
  readonly flags: Required<PartnerFlags> = {
    email_confirm: false,
    email_remind: false,
    sms_remind: false,
    email_review: false,
  };
  /** The patient has an account of the booking platform, and its settings are known. */
  ordavioNotificationsVisible = false;
  ordavioRatingsNotificationVisible = false;
  isLoaded = false;
  opened!: NotificationEntries;
  #profile: PatientProfile = {};

  get sendsNotifications(): boolean {
    return this.services.accountActions.sendsNotifications;
  }

  async load(): Promise<void> {
    const { profileService, user } = this.services;
    const profile = await profileService.parentProfile();
    // Settings that nobody knows would be saved as turned off.
    if (!profile?._id) throw profileService.problem ?? offlineError();
    this.#profile = profile;
    const [account] = this.#profile.ordavio ?? [];
    if (account && account.siteLocation !== 'bg') await this.#showPartner(user.getFeatureFlag('enableOrdavioRatings'));
    const { notificationEmail, notifyByEmail } = this.entriesOf(this.#profile);
    Object.assign(this, { notificationEmail, notifyByEmail });
    this.opened = this.entered;
    this.isLoaded = true;
  }

  get entered(): NotificationEntries {
    const { flags, notificationEmail, notifyByEmail } = this;
    return {
      notifyByEmail,
      notificationEmail: normalEmail(notificationEmail),
      ...(this.ordavioNotificationsVisible && flags),
    };
  }

  entriesOf({ notificationEmail, notifyByEmail = false, ordavioNotifications }: PatientProfile): NotificationEntries {
    // Whoever has no address yet sees that of the account.
    return {
      ...ordavioNotifications,
      notifyByEmail,
      notificationEmail: normalEmail(notificationEmail || getUserEmail()),
    };
  }

  readStored(): Promise<PatientProfile> {
    return this.services.profileService.readParentProfile();
  }

  saveChanges(changes: Partial<NotificationEntries>, stored: PatientProfile): Promise<void> {
    // Without mails the record keeps no address: what stands here counts then.
    const notificationEmail = stored.notificationEmail || this.entered.notificationEmail;
    return saveNotifications(this.services, { notificationEmail, ...changes }, stored);
  }

  hasEmailNotification(): boolean {
    return hasEmailNotification(this.entered);
  }

  /** Reminders of treatments are saved at once, all else with the button. */
  switchSendNotifications(change: Parameters<Services['accountActions']['switchSendNotifications']>[0]): void {
    void this.services.accountActions.switchSendNotifications(change);
  }

  async onDone(): Promise<void> {
    if (this.#hasProblem()) return;
    await this.submit(() => saveAndLeave(this, this.services));
  }

  /** Mails that are wanted need an address: whoever has changed something stays until there is one. */
  replaceBackView(): BackReplacement {
    return this.isLoaded && hasOwnChanges(this) && this.#hasProblem() ? { keepOldView: true } : undefined;
  }

  #hasProblem(): boolean {
    const text = this.hasEmailNotification() ? problemOfEmail(this.notificationEmail) : '';
    if (text) this.refuse('notificationEmail', text);
    return Boolean(text);
  }

  /** The platform's own settings count. They are fetched once. */
  async #showPartner(hasRatings: Promise<unknown>): Promise<void> {
    const { profileService, reports, requests } = this.services;
    try {
      if (!this.#profile.ordavioNotifications?.synced) {
        const profile = await requests.postJSON<PatientProfile | null>('updateOrdavioNotifications', {});
        // The platform may not know the patient any more.
        if (!profile) return;
        this.#profile = profile;
        profileService.updateProfileObject(profile);
      }
      const { ordavioNotifications } = this.#profile;
      if (!ordavioNotifications) return;
      for (const name of Object.keys(this.flags) as (keyof PartnerFlags)[])
        this.flags[name] = ordavioNotifications[name] ?? false;
      this.ordavioNotificationsVisible = true;
      this.ordavioRatingsNotificationVisible = Boolean(await hasRatings);
    } catch (error) {
      reports.trackError(error);
    }
  }
}
