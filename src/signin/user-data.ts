import type { ProviderToken } from '../platform/identity/key-record-service';
import type { UserPrivateData } from '../platform/private-key/private-key-store';
import type { CustomData, UserData } from '../shell/user/user-data';

/** Way to sign in: by password ("amazon"), by another provider, through a partner, or without an account. */
export type ProviderName = SocialProviderName | 'amazon' | 'nobrix' | 'ordavio' | 'anonymous';
export type SocialProviderName = 'google' | 'facebook' | 'apple';

/** User data that the service sends after a sign-in. It may contain private keys, so store it with
 *  `withoutPrivateKeys`. */
export interface SignInData extends UserData {
  isNewUser?: boolean;
  termsAccepted?: boolean;
  loginInfo?: NonNullable<UserData['loginInfo']> & { realEmail?: string; profileData?: ProfileData };
  customData?: CustomData & { profileName?: string };
  /** token of the session; only used if the response has no header with the token */
  sessionCookie?: string;
  /** complete private-key record, for sign-ins through a partner */
  securityKey?: UserPrivateData;
  deliveredPrivateKey?: UserPrivateData;
  ordavioProviderInfo?: { provider?: ProviderName; userEmail?: string };
  newRegistrationAccount?: undefined;
}

/** Response if the user has signed in with an account of another company, but has no account here yet. Nobody is signed
 *  in after this response, and a registration follows. */
export interface NewIdentity {
  newRegistrationAccount: { realEmail?: string; subId?: string };
  isNewUser?: boolean;
  language?: string;
  loginInfo?: { profileData?: ProfileData };
  sessionCookie?: undefined;
}

/** Person who has just signed in, or who is about to get an account and has no id yet. */
export interface Arrival {
  id?: string;
  isNewUser?: boolean;
  customData?: { profileName?: string };
  loginInfo?: { profileData?: ProfileData };
}

/** Data that is known about a person before they fill in their profile. */
export interface ProfileData {
  firstName?: string;
  lastName?: string;
  middleName?: string;
  /** middle name, in the format of the profile form */
  fullName?: { middleName: string };
  personalEmail?: string;
  patientPhone?: { code?: string; phoneNumber?: string };
  birthDate?: { day: number; month: number; year: number };
  sex?: string | number;
  patientTimezone?: string;
  coreSharedProfile?: CoreSharedProfile;
  isOrdavioCompatible?: boolean;
}

interface Choice {
  id: string | number;
  name: string;
}

export interface CoreSharedProfile {
  patientTimezone?: string;
  region?: Choice | null;
  state?: Choice | null;
  sexAtBirth?: Choice | null;
  address?: string;
  address2?: string;
  city?: string;
  zipCode?: string;
}

export interface SignInResult<Data = SignInData> {
  provider: ProviderName;
  token: ProviderToken | null;
  vemoData: Data;
}

/** Invitation by a member of the person's family. */
export interface FamilyInvitation {
  code: string;
  /** data for the form of the new account */
  precreationData?: ProfileData;
}

/** Data that the service keeps with an e-mail code until the user opens the link in the e-mail. */
export interface EmailCodeData {
  email?: string;
  code?: string;
  /** true if the code activates an account that was prepared for the person */
  isActivation?: boolean;
  otherCodeData?: OtherCodeData;
}

export interface OtherCodeData {
  familyInvitation?: FamilyInvitation;
  loginForms?: AnsweredForm[];
  isActivation?: boolean;
  profile?: ActivationProfile;
}

/** Profile that somebody else has prepared for a person, who has no account yet. */
export interface ActivationProfile {
  userId: string;
  name: string;
  email: string;
}

export interface AnsweredForm {
  id: string;
  type: 'beforeLogin' | 'afterEssentials';
  answers: { id: string; q: string; a: string; answerData: unknown }[];
}
