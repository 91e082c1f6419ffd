import { texts } from '../../localization';
import { validateEmail } from '../../shell/helpers/email';
import type { Services } from '../../shell/services';
import type { PatientProfile } from '../model/patient-profile';

/** Notifications that the booking partner sends. */
export type PartnerFlags = Partial<Record<'email_confirm' | 'email_remind' | 'sms_remind' | 'email_review', boolean>>;

/** Settings for notifications that are saved together. If the patient has no account with the booking partner, the
 *  settings of `PartnerFlags` are missing. */
export interface NotificationEntries extends PartnerFlags {
  notifyByEmail: boolean;
  notificationEmail: string;
}

const BY_EMAIL = ['notifyByEmail', 'email_confirm', 'email_remind', 'email_review'] as const;

export const hasEmailNotification = (entries: Partial<NotificationEntries>): boolean =>
  BY_EMAIL.some((name) => entries[name]);

/** Returns an error message for an invalid address; empty if the address is valid. */
export function problemOfEmail(text: string): string {
  const address = normalEmail(text);
  if (!address) return texts.emptyEmail;
  return validateEmail(address) ? '' : texts.invalidEmail;
}

export const normalEmail = (text: string) => text.trim().toLowerCase();

/** Saves settings for notifications. `stored` is the record that was just read from the service. If no e-mails are
 *  turned on, the address is deleted. */
export function saveNotifications(
  { profileService }: Pick<Services, 'profileService'>,
  { notifyByEmail, notificationEmail, ...flags }: Partial<NotificationEntries>,
  stored: PatientProfile,
): Promise<void> {
  const partner = { ...stored.ordavioNotifications, ...flags };
  const mails = { notifyByEmail: notifyByEmail ?? stored.notifyByEmail ?? false };
  const address = notificationEmail ?? stored.notificationEmail ?? '';
  return profileService.updateParentProfileEntity({
    ...mails,
    notificationEmail: hasEmailNotification({ ...partner, ...mails }) ? address : '',
    ...(Object.keys(flags).length && { ordavioNotifications: { ...partner, synced: true } }),
  });
}
