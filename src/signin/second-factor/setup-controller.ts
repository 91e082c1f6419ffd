import type { MfaHelper } from '../../platform/identity/mfa-helper';
import type { MfaType } from '../../platform/identity/password-sign-in';
import type { Step } from '../../toolkit';
import type { SignInServices } from '../services';

/** Turns one kind of second factor on or off, for the account that `mfaHelper` has signed in. Both functions resolve
 *  with the next step. */
export interface MfaSetupController {
  enableMfa(): Promise<Step>;
  disableMfa(): Promise<Step>;
}

export type SetupControllers = Record<
  MfaType,
  new (
    services: SignInServices,
    mfaHelper: MfaHelper,
  ) => MfaSetupController
>;
