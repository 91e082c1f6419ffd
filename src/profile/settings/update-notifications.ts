import { texts } from '../../localization';
import { validateEmail } from '../../shell/helpers/email';
import type { Services } from '../../shell/services';
import type { PatientProfile } from '../model/patient-profile';

/** What the booking platform tells its patients of. */
export type PartnerFlags = Partial<Record<'email_confirm' | 'email_remind' | 'sms_remind' | 'email_review', boolean>>;

const BY_EMAIL = ['email_confirm', 'email_remind', 'email_review'] as const;

export const hasEnabledOrdavioEmailNotification = (flags?: PartnerFlags): boolean =>
  BY_EMAIL.some((name) => flags?.[name]);

export const hasOrdavioNotificationsChanges = ({ ordavioNotifications }: PatientProfile, flags?: PartnerFlags) =>
  Object.entries(flags ?? {}).some(([name, isOn]) => isOn !== ordavioNotifications?.[name as keyof PartnerFlags]);

/** What is wrong with an address; empty when nothing is. */
export function problemOfEmail(text: string): string {
  const address = normalEmail(text);
  if (!address) return texts.emptyEmail;
  return validateEmail(address) ? '' : texts.invalidEmail;
}

const normalEmail = (text: string) => text.trim().toLowerCase();

/** Sends only what differs. Without any mail to send, no address is kept either. */
export async function updateNotifyByEmail(
  { profileService }: Pick<Services, 'profileService'>,
  profile: PatientProfile,
  notifyByEmail: boolean,
  email: string,
  flags?: PartnerFlags,
): Promise<void> {
  const notificationEmail = notifyByEmail || hasEnabledOrdavioEmailNotification(flags) ? normalEmail(email) : '';
  const hasNewFlags = hasOrdavioNotificationsChanges(profile, flags);
  const isSame = notifyByEmail === Boolean(profile.notifyByEmail) && notificationEmail === profile.notificationEmail;
  if (isSame && !hasNewFlags) return;
  const fields: Partial<PatientProfile> = { notifyByEmail, notificationEmail };
  if (hasNewFlags) fields.ordavioNotifications = { ...flags, synced: true };
  await profileService.updateParentProfileEntity(fields);
}
