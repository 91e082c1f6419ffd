import type { ExistingAccount } from '../sign-in-error';
import type { EmailCodeData, OtherCodeData } from '../user-data';

/** What the service knows of an e-mail address. */
export interface EmailLookUp {
  /** There is an account with a password. */
  found: boolean;
  /** There is one with another way to sign in. */
  foundExistingAccount?: ExistingAccount;
  tempAccount?: boolean;
  requiresEmailVerification?: boolean;
}

/** Looks accounts up and proves e-mail addresses. */
export interface Accounts {
  checkAmazonAccount(email: string, options?: { isActivating?: boolean }): Promise<EmailLookUp>;
  /** Nothing when the service could not be asked. */
  checkSAMLAccount(email: string, provider: string): Promise<boolean | undefined>;
  /** Sends a code to the visitor's e-mail. The service keeps `otherCodeData` and gives it back with the code. */
  emailCodeVerification(resend?: boolean, otherCodeData?: OtherCodeData): Promise<unknown>;
  /** Rejects with a `ReplyError` whose reply is JSON: {code: "CodeMismatchException" | "MaxRetriesException"}. */
  verifyEmail(code: string): Promise<unknown>;
  getEmailByVerificationCode(code: string): Promise<EmailCodeData>;
}
