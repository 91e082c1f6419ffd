import type { ProviderToken } from '../platform/identity/key-record-service';
import type { UserPrivateData } from '../platform/private-key/private-key-store';
import type { CustomData, UserData } from '../shell/user/user-data';

/** How somebody signs in: by password ("amazon"), by another provider, through a partner, or without an account. */
export type ProviderName = SocialProviderName | 'amazon' | 'nobrix' | 'ordavio' | 'anonymous';
export type SocialProviderName = 'google' | 'facebook' | 'apple';

/** What the service tells of somebody who signed in. It may hold private keys: store it with `withoutPrivateKeys`. */
export interface SignInData extends UserData {
  isNewUser?: boolean;
  termsAccepted?: boolean;
  loginInfo?: NonNullable<UserData['loginInfo']> & { realEmail?: string; profileData?: ProfileData };
  customData?: CustomData & { profileName?: string };
  /** the session, where the reply's header is missing */
  sessionCookie?: string;
  /** the whole key record, from partners */
  securityKey?: UserPrivateData;
  deliveredPrivateKey?: UserPrivateData;
  ordavioProviderInfo?: { provider?: ProviderName; userEmail?: string };
  newRegistrationAccount?: undefined;
}

/** The identity has no account yet: nobody is signed in, and a registration follows. */
export interface NewIdentity {
  newRegistrationAccount: { realEmail?: string; subId?: string };
  isNewUser?: boolean;
  language?: string;
  loginInfo?: { profileData?: ProfileData };
  sessionCookie?: undefined;
}

/** Somebody who has just signed in, or is about to get an account: then there is no id. */
export interface Arrival {
  id?: string;
  isNewUser?: boolean;
  customData?: { profileName?: string };
  loginInfo?: { profileData?: ProfileData };
}

/** What is known of the person before they fill in their profile. */
export interface ProfileData {
  firstName?: string;
  lastName?: string;
  middleName?: string;
  /** the same as the profile form sends it */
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

/** Somebody of the family asked the person to join. */
export interface FamilyInvitation {
  code: string;
  /** fills the form of the new account */
  precreationData?: ProfileData;
}

/** What belongs to the code of an e-mail's link: the service keeps what was sent with the code. */
export interface EmailCodeData {
  email?: string;
  code?: string;
  /** The code opens an account that was made for the person. */
  isActivation?: boolean;
  otherCodeData?: OtherCodeData;
}

export interface OtherCodeData {
  familyInvitation?: FamilyInvitation;
  loginForms?: AnsweredForm[];
  isActivation?: boolean;
  profile?: ActivationProfile;
}

/** A profile that waits for its owner. */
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
