import { decode, getCurrentParams } from '../page-address';
import type { ActivationProfile, OtherCodeData } from '../user-data';

/** Returns whether the page was opened by the link in an invitation to a prepared profile. */
export const isActivationPage = (): boolean => Boolean(getCurrentParams().profileActivation);

/** Returns the prepared profile from the page's address. Missing values are empty. */
export function readActivationProfile(): ActivationProfile {
  const { userId, name, email } = getCurrentParams();
  return { userId: typeof userId === 'string' ? userId : '', name: decode(name) ?? '', email: decode(email) ?? '' };
}

/** Returns data that the service keeps with an e-mail code until the user opens the link in the e-mail. */
export const activationCodeData = (): OtherCodeData =>
  isActivationPage() ? { isActivation: true, profile: readActivationProfile() } : {};
