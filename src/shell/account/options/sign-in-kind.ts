import { texts } from '../../../localization';
import { stored } from '../../storage/keys';
import type { User } from '../../user/user';

const PROVIDERS = ['facebook', 'google', 'apple', 'ordavio'];

/** Returns the line in the settings that says how the user signs in. Returns an empty text for anonymous users and for
 *  providers that the settings don't name. */
export function signInLine({ isAnonymous }: Pick<User, 'isAnonymous'>): string {
  const provider = stored.provider.read() ?? '';
  if (isAnonymous) return '';
  if (provider === 'amazon') return email();
  if (!PROVIDERS.includes(provider)) return '';
  return `${texts.registeredWith} ${provider.charAt(0).toUpperCase()}${provider.slice(1)}`;
}

/** Returns whether the user can turn on a second factor. The service must allow it (`mfaEnabled`), and the user must
 *  sign in with a mail address and a password. */
export const canHaveSecondFactor = ({ isAnonymous, customData }: Pick<User, 'isAnonymous' | 'customData'>): boolean =>
  // For a sign-in with a mail address and a password, the stored provider has the value in this line.
  !isAnonymous && stored.provider.read() === 'amazon' && Boolean(customData.mfaEnabled && email());

const email = () => stored.userEmail.read()?.trim() ?? '';
