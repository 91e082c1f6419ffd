import { initialOf, texts } from '../../localization';
import { findFeatureFlag } from '../../shell/helpers/feature-flags';
import { stored } from '../../shell/storage/keys';
import { decodeRecord, getCurrentParams } from '../page-address';
import type { SignInServices } from '../services';
import type { FamilyInvitation, ProfileData, SignInData } from '../user-data';

/** Removes the word "undefined", which was once stored in place of a missing family name. */
export const normalizeName = (name = ''): string => name.replace('undefined', '').trim();

interface AnonymousUser {
  id: string;
  anonymousPass: string;
}

/** Data of the page's visitor: the entries on this page, and the values that are stored on the device. */
export class Visitor {
  password = '';
  /** E-mail address in lower case, as the sign-in needs it. Kept in memory, because another window may overwrite the
   *  stored address. */
  email = stored.userEmail.read() ?? '';
  /** code from an e-mail, which confirms the e-mail address or allows a new password */
  code = '';
  /** user data of the last sign-in on this page */
  loggedVemoData?: SignInData;
  loggedUserId = '';
  /** True if the last user of this device had no account, so that a new account will take over their data. In spite of
   *  its name, `vemoIsSocialUser` is true for every user with an account, also for one who signs in with a password. On
   *  a phone that nobody has used yet, it is false, but `vemoCurrentUser` is missing. */
  readonly isLinkingAccount = stored.vemoIsSocialUser.read() === false && Boolean(stored.vemoCurrentUser.read());
  /** E-mail address of the last user, if they sign in with a password; otherwise undefined. The provider "amazon"
   *  stands for an account with a password. If the service has no account with this address any more, the page deletes
   *  the user's data from the device. Users of other providers are left out, because the service may not find their
   *  account by the address. */
  readonly lastEmail =
    stored.provider.read() === 'amazon' ? stored.registrationEmail.read()?.trim().toLowerCase() : undefined;
  /** Id of a profile that a clinic has created in advance for this person; empty if there is none. When the person
   *  creates an account, the account takes over that profile. In spite of the name, nothing is reset. */
  #resetAccountId = '';
  #familyInvitation: FamilyInvitation | null = null;

  constructor(private readonly services: Pick<SignInServices, 'signUp'>) {
    const { familyInvitationCode: code, precreationData } = getCurrentParams();
    if (typeof code === 'string') this.updateFamilyInvitation({ code, precreationData });
  }

  /** Last user of this device, if that user had no account. `isLinkingAccount` is true in this case. If they create an
   *  account now, it takes over the data that they have entered. */
  get anonymousUser(): AnonymousUser | undefined {
    return this.isLinkingAccount ? (stored.vemoCurrentUser.read() as AnonymousUser | undefined) : undefined;
  }

  /** Name of the user, or "Anonymous" in the page's language. */
  get name(): string {
    return normalizeName(stored.profileName.read()) || texts.clientAnonymous;
  }

  getInitials(): string {
    if (this.name === texts.clientAnonymous) return '';
    const words = this.name.split(/\s+/);
    return initialOf(words[0]) + (words.length > 1 ? initialOf(words.at(-1)) : '');
  }

  updateEmail(email = ''): void {
    this.services.signUp.current.setEmail(email);
    this.email = email.toLowerCase();
    stored.userEmail.write(this.email);
  }

  updatePassword(password: string): void {
    this.password = password;
    this.services.signUp.current.setPassword(password);
  }

  updateCode(code: string): void {
    this.code = code;
    this.services.signUp.current.setVerificationCode(code);
  }

  /** Returns a feature flag. Flags of the user who has signed in on this page override those in the page's settings. */
  getFeatureFlag(name: string): unknown {
    return findFeatureFlag(name, this.loggedVemoData?.customData?.featureFlags);
  }

  getResetAccountId(): string {
    return this.#resetAccountId;
  }

  setResetAccountId(id = ''): void {
    this.#resetAccountId = id;
  }

  getFamilyInvitationData(): FamilyInvitation | null {
    return this.#familyInvitation;
  }

  /** Stores the family invitation of a visitor who continues without an account, so that they can still use it when
   *  they create one. */
  keepFamilyInvitation(): void {
    if (this.#familyInvitation) stored.familyInvitationCode.write(this.#familyInvitation.code);
  }

  /** Restores the family invitation that was opened earlier on this device. This is done only if the last user of the
   *  device had no account (`isLinkingAccount`), because then the same person is now creating one. If the last user had
   *  an account, the visitor may be somebody else, who must not get the invitation. */
  recallFamilyInvitation(): void {
    const code = this.isLinkingAccount && stored.familyInvitationCode.read();
    if (code) this.#familyInvitation ??= { code };
  }

  /** Sets the family invitation. `precreationData`: data for the new profile, either as an object or as text from the
   *  page's address. */
  updateFamilyInvitation({ code, precreationData }: { code: string; precreationData?: unknown }): void {
    const data = typeof precreationData === 'object' ? precreationData : decodeRecord<ProfileData>(precreationData);
    this.#familyInvitation = { code, ...(data && { precreationData: data as ProfileData }) };
  }
}
