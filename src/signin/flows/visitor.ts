import type { ActivationProfile, FamilyInvitation, SignInData } from '../user-data';

/** Who is at the page, as far as they have said or the device remembers. */
export interface Visitor {
  /** as the sign-in takes it: in lower case */
  readonly email: string;
  /** "Anonymous" in the page's language without one */
  readonly name: string;
  /** empty without a name */
  getInitials(): string;
  readonly password: string;
  /** of an e-mail */
  readonly code: string;
  /** These three also fill the new account. */
  updateEmail(email: string): void;
  updatePassword(password: string): void;
  updateCode(code: string): void;
  /** id of a waiting profile that this sign-in takes over; empty without one */
  getResetAccountId(): string;
  setResetAccountId(id: ActivationProfile['userId']): void;
  getFamilyInvitationData(): FamilyInvitation | null;
  updateFamilyInvitation(invitation: { code: string; precreationData?: unknown }): void;
  /** of the last sign-in on this page */
  loggedVemoData?: SignInData;
  loggedUserId: string;
}
