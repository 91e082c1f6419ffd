/** A failure that the page knows by its code. The codes of the user pool and of key records come beside these. */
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
  /** The message is written for the user. */
  'vemora_login_error' | 'NetworkingError' | 'UsernameExistsException' | 'google_down' | Cancelled;

/** The user stopped a step: nothing is said. */
const CANCELLED = [
  'mfa_login_cancel',
  'apple_login_cancelled',
  'facebook_login_cancelled',
  'google_login_cancelled',
  'vemora_terms_not_accepted',
] as const;
type Cancelled = (typeof CANCELLED)[number];

export const isCancelled = (code: unknown): boolean => CANCELLED.includes(code as Cancelled);

/** The service refused, with a text for the user. */
export class ServerTextError extends Error {
  override readonly name = 'ServerTextError';
  constructor(readonly serverErrorText: string) {
    super(serverErrorText);
  }
}

/** The e-mail belongs to an account with another way to sign in. */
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

/** Any other answer that is no success. */
export class ReplyError extends Error {
  override readonly name = 'ReplyError';
  constructor(
    message: string,
    /** Some replies carry a code to act on. Never part of a report: it can hold secrets. */
    readonly xhr: { status: number; responseText: string },
  ) {
    super(message);
  }
}
