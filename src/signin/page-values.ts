import type { UiLanguage } from '../config/page-configuration';
import type { LoginFormDefinition } from './forms/login-form';
import type { AnsweredForm } from './user-data';

/** Globals of the sign-in page beside its configuration: settings of the deployment, values that the site writes, and
 *  lists that the page loads once. Scripts of editions set and read them too, so read them when they are needed. */
export interface SignInPageValues {
  // Set by the deployment.
  isOrdavioLogin: boolean;
  isDesktopApp: boolean;
  /** false in the doctors' edition */
  isVemoraApp: boolean;
  /** scheme and host of the service, for the identity service's mails */
  loginAppDomainUrl: string;
  productName: string;
  languages: Pick<UiLanguage, 'id' | 'key' | 'text'>[];
  // Sign-in with others; without an id there is none. `library` is the address of their script, when it isn't the usual
  // one.
  googleConfig: { name: string; clientId: string; library?: string };
  appleConfig: {
    name: string;
    token_validation: { client_id: string; redirect_uri: string };
    library?: string;
    /** scheme and host of Apple's own pages */
    site?: string;
  };
  fbNewConfig: { name: string; appId: string; library?: string };
  /** The partner's own sign-in, where the client configuration names none. */
  nobrixURL: string;
  /** Tells the country of the visitor's internet address. Without a url nobody is asked. */
  ipLookup: { url: string; apiKey: string };

  // Written by the site.
  /** JSON text of `EmailCodeData` when the page was opened by the link of an e-mail */
  userEmailCodeData: string;
  isLoggedUser: boolean;
  loggedUserId: string;

  // Loaded before the first view. Missing: still on its way, or it could not be had.
  termsData?: TermsDocument[];
  termsConsents?: ConsentText[];
  patientEssentialsConfig?: EssentialsConfig;
  /** the first one is "Not set", as in the two lists below */
  ordavioRegions?: ListEntry[];
  states?: ListEntry[];
  sexAtBirthOptions?: ListEntry[];
  patientGendersLoader?: Promise<{ text: string; value: string | number }[]>;
  beforeLoginForm?: LoginFormDefinition;
  afterEssentialsForm?: LoginFormDefinition;

  // Of this visit.
  /** answered so far */
  loginForms?: AnsweredForm[];
  formSkipToken?: string;
  loginConfirmationCode?: string;
  loginDoctorCode?: string;
}

interface ListEntry {
  id: string | number;
  name: string;
}

/** as the service has it; it goes back like that */
export type ConsentText = string | { text: string };

export interface TermsDocument {
  title: string;
  name: string;
  language: string;
  priority: number;
  /** The person signs it with their name. */
  withSignature?: boolean;
  /** markup */
  text?: string;
}

/** Rules of the profile form by field, such as "patientPhone.phoneNumber". */
export type EssentialsConfig = Record<string, { required?: boolean }>;

export const pageValues = globalThis as unknown as SignInPageValues;
