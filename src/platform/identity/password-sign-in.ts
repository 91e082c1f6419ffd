import { IdentityError } from './identity-error';
import { poolCall } from './user-pool-call';
import { AuthenticationDetails, type CognitoUser } from './user-pool-client';

/** Kinds of second factors, named as in the user pool. */
export const MfaType = { SMS_MFA: 'SMS_MFA', SOFTWARE_TOKEN_MFA: 'SOFTWARE_TOKEN_MFA' } as const;
export type MfaType = keyof typeof MfaType;

export interface CodeRequired {
  success: false;
  mfaCodeRequired: true;
  mfaType: MfaType;
  /** masked telephone number; missing if the code comes from an authenticator app */
  codeDeliveryDetails?: { CODE_DELIVERY_DESTINATION: string };
}

export type PasswordOutcome = { success: true; token: string } | CodeRequired;

/** Steps of a sign-in that an administrator of the user pool can require, but that this application doesn't support. */
const UNKNOWN_STEPS = ['newPasswordRequired', 'mfaSetup', 'selectMFAType', 'customChallenge'];

export function signIn(user: CognitoUser, Username: string, Password: string): Promise<PasswordOutcome> {
  return poolCall(({ onSuccess, onFailure }) => {
    const codeRequired = (mfaType: MfaType, details?: Pick<CodeRequired, 'codeDeliveryDetails'>) =>
      onSuccess({ success: false, mfaCodeRequired: true, mfaType, ...details });
    const refusals = UNKNOWN_STEPS.map((step) => [
      step,
      () => onFailure(new IdentityError(step, `The user pool asks for "${step}"`)),
    ]);
    user.authenticateUser(new AuthenticationDetails({ Username, Password }), {
      onSuccess: (session) => onSuccess({ success: true, token: session.getIdToken().getJwtToken() }),
      onFailure,
      totpRequired: () => codeRequired(MfaType.SOFTWARE_TOKEN_MFA),
      mfaRequired: (_name, codeDeliveryDetails) => codeRequired(MfaType.SMS_MFA, { codeDeliveryDetails }),
      ...Object.fromEntries(refusals),
    });
  });
}
