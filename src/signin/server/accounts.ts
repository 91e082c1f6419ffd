import { activationCodeData } from '../activation/activation-profile';
import { pageValues } from '../page-values';
import type { SignInServices } from '../services';
import { type ExistingAccount, ServerTextError } from '../sign-in-error';
import type { EmailCodeData, OtherCodeData } from '../user-data';
import { codeSegment, readJson } from './sign-in-server';

/** Response of the service to a look-up of an e-mail address. */
export interface EmailLookUp {
  /** true if there is an account with this address and a password */
  found: boolean;
  /** account with this address whose user signs in without a password, for example with Google */
  foundExistingAccount?: ExistingAccount;
  tempAccount?: boolean;
  requiresEmailVerification?: boolean;
}

export const isTaken = ({ found, foundExistingAccount, tempAccount }: EmailLookUp): boolean =>
  Boolean(found || foundExistingAccount || tempAccount);

type Needs = Pick<SignInServices, 'server' | 'visitor' | 'languageService' | 'specificService' | 'reports'>;

/** Looks up accounts by e-mail address, and verifies addresses by a code. */
export class Accounts {
  constructor(private readonly services: Needs) {}

  async checkAmazonAccount(email = '', options: { isActivating?: boolean } = {}): Promise<EmailLookUp> {
    const fields = Object.entries(options).map(([name, value]) => [`options[${name}]`, String(value)]);
    const form = { email, ...(fields.length ? Object.fromEntries(fields) : { options: '' }) };
    const answer = await this.services.server.postForm('checkAmazonAccount', form);
    if (answer.response.status === 400) throw new ServerTextError(answer.text);
    const reply = readJson<EmailLookUp>(answer, 'checkAmazonAccount');
    return this.services.specificService.onEmailFound(email, reply);
  }

  /** Resolves with whether an account was found, or with undefined if the request fails. */
  async checkSAMLAccount(email: string, provider: string): Promise<boolean | undefined> {
    try {
      const answer = await this.services.server.postForm('checkSAMLAccount', { email, provider });
      return readJson<{ found: boolean }>(answer, 'checkSAMLAccount').found;
    } catch (error) {
      this.services.reports.trackError(error);
      return undefined;
    }
  }

  /** Sends a code to the visitor's e-mail address. The service stores `otherCodeData`, and returns it when the user
   *  opens the link in the e-mail. */
  emailCodeVerification(resend = false, otherCodeData: OtherCodeData = {}): Promise<unknown> {
    const { server, visitor, languageService } = this.services;
    visitor.recallFamilyInvitation();
    const familyInvitation = visitor.getFamilyInvitationData();
    const { loginForms } = pageValues;
    return server.sendRequest('sendCode', 'POST', {
      email: visitor.email,
      language: languageService.userLanguage,
      resend,
      otherCodeData: {
        ...activationCodeData(),
        ...otherCodeData,
        ...(familyInvitation && { familyInvitation }),
        ...(loginForms?.length && { loginForms }),
      },
      queryParams: location.search,
    });
  }

  /** If the code is refused, rejects with a `ReplyError` that contains the reason as JSON. */
  verifyEmail(code: string): Promise<unknown> {
    const { server, visitor, languageService } = this.services;
    const body = { email: visitor.email, code, language: languageService.userLanguage };
    return server.sendRequest('verifyCode', 'POST', body);
  }

  async getEmailByVerificationCode(code: string): Promise<EmailCodeData> {
    return this.services.server.sendRequest(`getEmailByVerificationCode/${codeSegment(code)}`);
  }
}
