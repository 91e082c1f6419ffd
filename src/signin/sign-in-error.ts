/** Error that the page recognises by its code. The user pool and the private-key record have further codes. */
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
  /** With "vemora_login_error", the message is written for the user. */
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

/** Refusal by the service, with a text for the user. */
export class ServerTextError extends Error {
  override readonly name = 'ServerTextError';
  constructor(readonly serverErrorText: string) {
    super(serverErrorText);
  }
}

/** The e-mail address belongs to an account with another way to sign in. */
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

/** Any other answer of the service that isn't a success. */
export class ReplyError extends Error {
  override readonly name = 'ReplyError';
  constructor(
    message: string,
    /** Status and text of the answer. The text may contain a code to react to, but also secrets, so never report it. */
    readonly xhr: { status: number; responseText: string },
  ) {
    super(message);
  }
}
