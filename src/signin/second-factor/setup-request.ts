import type { MfaType } from '../../platform/identity/password-sign-in';
import { stored } from '../../shell/storage/keys';
import type { StoredValue } from '../../shell/storage/stored-value';

/** Request from the two-factor settings on the home page. */
export interface MfaSetupRequest {
  mfaMethod?: { mfaType: MfaType; isChecked: boolean };
  shouldRevokeDevices: boolean;
}

/** Milliseconds for which a request is valid. An older request is left over from an earlier visit. */
const LIFETIME = 10_000;

/** Returns the change that the user has asked for in the two-factor settings. The settings have stored it, and then
 *  opened the sign-in page. Removes it from the storage, so that it is carried out only once. */
export function takeSetupRequest(): MfaSetupRequest {
  const authenticator = takeRecent(stored.softwareTokenMfa);
  const textMessage = takeRecent(stored.smsMfa);
  return {
    mfaMethod:
      (authenticator && { mfaType: 'SOFTWARE_TOKEN_MFA', isChecked: authenticator.checked }) ??
      (textMessage && { mfaType: 'SMS_MFA', isChecked: textMessage.checked }),
    shouldRevokeDevices: takeRecent(stored.revokeDevices) !== undefined,
  };
}

function takeRecent<Request extends { date: number }>(key: StoredValue<Request>): Request | undefined {
  const request = key.read();
  if (!request || !(request.date > Date.now() - LIFETIME)) return undefined;
  key.remove();
  return request;
}
