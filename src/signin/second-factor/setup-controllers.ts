/*
 * Maps the two MFA type names to the controller classes that handle the setup of that factor.
 */
import { TotpMfaSetupController } from './authenticator/totp-mfa-setup-controller';
import type { SetupControllers } from './setup-controller';
import { SmsMfaSetupController } from './text-message/sms-mfa-setup-controller';

export const setupControllers: SetupControllers = {
  SOFTWARE_TOKEN_MFA: TotpMfaSetupController,
  SMS_MFA: SmsMfaSetupController,
};
