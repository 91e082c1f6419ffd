/** Error of the sign-in page itself. The page decides by its `code` which message the user sees. */
export class SignInError extends Error {
  override readonly name = 'SignInError';
  constructor(
    readonly code: SignInErrorCode,
    message: string = code,
  ) {
    super(message);
  }
}

export type SignInErrorCode =
  /** An error with the code "vemora_login_error" has a message that is written for the user. */
  'vemora_login_error' | 'NetworkingError' | 'UsernameExistsException' | 'google_down' | Cancelled;

/** Codes for steps that the user has cancelled. No message is shown for them. */
const CANCELLED = [
  'mfa_login_cancel',
  'apple_login_cancelled',
  'facebook_login_cancelled',
  'google_login_cancelled',
  'vemora_terms_not_accepted',
] as const;
type Cancelled = (typeof CANCELLED)[number];

export const isCancelled = (code: unknown): boolean => CANCELLED.includes(code as Cancelled);

/** Error for a request that the service has refused, with a text for the user. */
export class ServerTextError extends Error {
  override readonly name = 'ServerTextError';
  constructor(readonly serverErrorText: string) {
    super(serverErrorText);
  }
}

/** Error for an e-mail address that belongs to an account with another way to sign in. */
export class ExistingAccountError extends Error {
  override readonly name = 'ExistingAccountError';
  constructor(readonly foundExistingAccount: ExistingAccount) {
    super('The e-mail belongs to another account');
  }
}

export interface ExistingAccount {
  email: string;
  provider: 'amazon' | 'google' | 'facebook' | 'apple';
}

/** Error for a response that isn't successful or has no valid JSON, if no other class in this file fits. */
export class ReplyError extends Error {
  override readonly name = 'ReplyError';
  constructor(
    message: string,
    /** Status and text of the response. The text may contain a code that the page handles. It may also contain secrets,
     *  so never report it. */
    readonly xhr: { status: number; responseText: string },
  ) {
    super(message);
  }
}
