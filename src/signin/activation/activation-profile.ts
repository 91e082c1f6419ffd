import { decode, getCurrentParams } from '../page-address';
import type { ActivationProfile, OtherCodeData } from '../user-data';

/** Returns whether the page was opened by the link in an invitation to a prepared profile. */
export const isActivationPage = (): boolean => Boolean(getCurrentParams().profileActivation);

/** Returns the prepared profile from the page's address. Missing values are empty. */
export function readActivationProfile(): ActivationProfile {
  const { userId, name, email } = getCurrentParams();
  return { userId: typeof userId === 'string' ? userId : '', name: decode(name) ?? '', email: decode(email) ?? '' };
}

/** On the activation page, returns the profile from the page's address. When the user asks for an e-mail with a code
 *  and a link, this data is sent along, and the service keeps it until the user opens the link. On other pages, returns
 *  an empty object. */
export const activationCodeData = (): OtherCodeData =>
  isActivationPage() ? { isActivation: true, profile: readActivationProfile() } : {};
