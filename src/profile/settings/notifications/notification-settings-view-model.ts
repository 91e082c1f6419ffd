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

/** Form for notifications outside the application, such as e-mails. */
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
  /** true if the form shows the settings for the booking partner's notifications */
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
    // Without the record, all settings would look turned off, and would be saved like that.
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
    // If the record has no address for notifications, the form shows the e-mail address of the account.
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
    // If no e-mails were turned on before, the stored record has no address. Then the address that the form shows is
    // saved with the changes.
    const notificationEmail = stored.notificationEmail || this.entered.notificationEmail;
    return saveNotifications(this.services, { notificationEmail, ...changes }, stored);
  }

  hasEmailNotification(): boolean {
    return hasEmailNotification(this.entered);
  }

  /** Turns reminders of treatments on or off. This setting is saved immediately. All other settings are saved when the
   *  user presses "Done". */
  switchSendNotifications(change: Parameters<Services['accountActions']['switchSendNotifications']>[0]): void {
    void this.services.accountActions.switchSendNotifications(change);
  }

  async onDone(): Promise<void> {
    if (this.#hasProblem()) return;
    await this.submit(() => saveAndLeave(this, this.services));
  }

  /** Keeps the user on the screen if e-mails are turned on without a valid address, and something was changed. */
  replaceBackView(): BackReplacement {
    return this.isLoaded && hasOwnChanges(this) && this.#hasProblem() ? { keepOldView: true } : undefined;
  }

  #hasProblem(): boolean {
    const text = this.hasEmailNotification() ? problemOfEmail(this.notificationEmail) : '';
    if (text) this.refuse('notificationEmail', text);
    return Boolean(text);
  }

  /** Shows the settings for the booking partner's notifications. If the record doesn't have them yet, the service
   *  fetches them from the partner. */
  async #showPartner(hasRatings: Promise<unknown>): Promise<void> {
    const { profileService, reports, requests } = this.services;
    try {
      if (!this.#profile.ordavioNotifications?.synced) {
        const profile = await requests.postJSON<PatientProfile | null>('updateOrdavioNotifications', {});
        // The service returns nothing if the patient no longer has an account with the partner. The partner's settings
        // then stay hidden.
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
