import { initialOf, texts } from '../../localization';
import { findFeatureFlag } from '../../shell/helpers/feature-flags';
import { stored } from '../../shell/storage/keys';
import { decodeRecord, getCurrentParams } from '../page-address';
import type { SignInServices } from '../services';
import type { FamilyInvitation, ProfileData, SignInData } from '../user-data';

/** Accounts without a second name were once stored with this word. */
export const normalizeName = (name = ''): string => name.replace('undefined', '').trim();

interface AnonymousUser {
  id: string;
  anonymousPass: string;
}

/** Who is at the page, as far as they have said or the device remembers. */
export class Visitor {
  password = '';
  /** as the sign-in takes it. Another window may be signing somebody else in. */
  email = stored.userEmail.read() ?? '';
  /** of an e-mail */
  code = '';
  /** of the last sign-in on this page */
  loggedVemoData?: SignInData;
  loggedUserId = '';
  /** The device's user has no account so far: a sign-in gives them one, or they may go on without. A phone on which nobody
   *  has begun yet has no such user. */
  readonly isLinkingAccount = stored.vemoIsSocialUser.read() === false && Boolean(stored.vemoCurrentUser.read());
  /** Address of the account that was the last one here, if it has a password: others are unknown to some questions of this
   *  page. */
  readonly lastEmail =
    stored.provider.read() === 'amazon' ? stored.registrationEmail.read()?.trim().toLowerCase() : undefined;
  /** id of a waiting profile that this sign-in takes over */
  #resetAccountId = '';
  #familyInvitation: FamilyInvitation | null = null;

  constructor(private readonly services: Pick<SignInServices, 'signUp'>) {
    const { familyInvitationCode: code, precreationData } = getCurrentParams();
    if (typeof code === 'string') this.updateFamilyInvitation({ code, precreationData });
  }

  /** Whom a new account takes over, until it has. Once somebody else has signed in here, the next one may be anybody's. */
  get anonymousUser(): AnonymousUser | undefined {
    return this.isLinkingAccount ? (stored.vemoCurrentUser.read() as AnonymousUser | undefined) : undefined;
  }

  /** "Anonymous" in the page's language without one */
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

  /** of the person who signed in here, else of the page */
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

  /** Whoever looks around before they have an account is still invited when they make one. */
  keepFamilyInvitation(): void {
    if (this.#familyInvitation) stored.familyInvitationCode.write(this.#familyInvitation.code);
  }

  /** Only a new account takes over what was begun without one: somebody else who signs in here isn't invited. */
  recallFamilyInvitation(): void {
    const code = this.isLinkingAccount && stored.familyInvitationCode.read();
    if (code) this.#familyInvitation ??= { code };
  }

  /** The data for the new profile may still be the text of an address. */
  updateFamilyInvitation({ code, precreationData }: { code: string; precreationData?: unknown }): void {
    const data = typeof precreationData === 'object' ? precreationData : decodeRecord<ProfileData>(precreationData);
    this.#familyInvitation = { code, ...(data && { precreationData: data as ProfileData }) };
  }
}
