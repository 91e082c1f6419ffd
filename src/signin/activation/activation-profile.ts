import { decode, getCurrentParams } from '../page-address';
import type { ActivationProfile, OtherCodeData } from '../user-data';

/** The link opens a profile that was made for the person. */
export const isActivationPage = (): boolean => Boolean(getCurrentParams().profileActivation);

/** The profile that the page's address names. Whatever is missing there is empty. */
export function readActivationProfile(): ActivationProfile {
  const { userId, name, email } = getCurrentParams();
  return { userId: typeof userId === 'string' ? userId : '', name: decode(name) ?? '', email: decode(email) ?? '' };
}

/** What the link of a mail needs to go on with the activation. */
export const activationCodeData = (): OtherCodeData =>
  isActivationPage() ? { isActivation: true, profile: readActivationProfile() } : {};
