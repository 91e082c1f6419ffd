import { decode, getCurrentParams } from '../page-address';
import type { ActivationProfile, OtherCodeData } from '../user-data';

/** Returns whether the page was opened by the link to a prepared profile, which waits for its owner. */
export const isActivationPage = (): boolean => Boolean(getCurrentParams().profileActivation);

/** Returns the prepared profile from the page's address. Missing values are empty. */
export function readActivationProfile(): ActivationProfile {
  const { userId, name, email } = getCurrentParams();
  return { userId: typeof userId === 'string' ? userId : '', name: decode(name) ?? '', email: decode(email) ?? '' };
}

/** Returns data to send along with an e-mail code, so that the link in that e-mail can continue the activation. */
export const activationCodeData = (): OtherCodeData =>
  isActivationPage() ? { isActivation: true, profile: readActivationProfile() } : {};
