import type { MfaType } from '../../platform/identity/password-sign-in';
import { stored } from '../../shell/storage/keys';
import type { StoredValue } from '../../shell/storage/stored-value';

/** What the two-factor settings of the home page ask for. */
export interface MfaSetupRequest {
  mfaMethod?: { mfaType: MfaType; isChecked: boolean };
  shouldRevokeDevices: boolean;
}

/** The settings lead here at once. What is older was left behind. */
const LIFETIME = 10_000;

/** Reads the request for the only time. */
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
