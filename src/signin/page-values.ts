import type { UiLanguage } from '../config/page-configuration';
import type { LoginFormDefinition } from './forms/login-form';
import type { AnsweredForm } from './user-data';

/** Global variables of the sign-in page. Scripts of clinics can change them at any time, so don't keep copies. */
export interface SignInPageValues {
  // Settings of the deployment.
  isOrdavioLogin: boolean;
  isDesktopApp: boolean;
  /** false on the sign-in page of the application for doctors */
  isVemoraApp: boolean;
  /** Scheme and host of our own service. The hosted identity service fetches the texts of its e-mails from there. */
  loginAppDomainUrl: string;
  productName: string;
  languages: Pick<UiLanguage, 'id' | 'key' | 'text'>[];
  // Settings for the sign-in with other providers. A provider without an id isn't available. `library`: address of the
  // provider's script, if it isn't the usual one.
  googleConfig: { name: string; clientId: string; library?: string };
  appleConfig: {
    name: string;
    token_validation: { client_id: string; redirect_uri: string };
    library?: string;
    /** scheme and host of Apple's own pages */
    site?: string;
  };
  fbNewConfig: { name: string; appId: string; library?: string };
  /** address of the page where users of the partner "nobrix" sign in; used only if the client configuration has none */
  nobrixURL: string;
  /** service that returns the country of the visitor's IP address; if `url` is empty, no service is asked */
  ipLookup: { url: string; apiKey: string };

  // Values that the site writes into the page.
  /** JSON text of `EmailCodeData` when the page was opened by the link of an e-mail */
  userEmailCodeData: string;
  isLoggedUser: boolean;
  loggedUserId: string;

  // Values that are loaded at the start. They stay undefined if loading fails.
  termsData?: TermsDocument[];
  termsConsents?: ConsentText[];
  patientEssentialsConfig?: EssentialsConfig;
  /** list of regions, beginning with "Not set"; `states` and `sexAtBirthOptions` begin in the same way */
  ordavioRegions?: ListEntry[];
  states?: ListEntry[];
  sexAtBirthOptions?: ListEntry[];
  patientGendersLoader?: Promise<{ text: string; value: string | number }[]>;
  beforeLoginForm?: LoginFormDefinition;
  afterEssentialsForm?: LoginFormDefinition;

  // Values of this visit.
  /** forms that were answered so far */
  loginForms?: AnsweredForm[];
  formSkipToken?: string;
  loginConfirmationCode?: string;
  loginDoctorCode?: string;
}

interface ListEntry {
  id: string | number;
  name: string;
}

/** consent as the service sends it; it is sent back in the same format */
export type ConsentText = string | { text: string };

export interface TermsDocument {
  title: string;
  name: string;
  language: string;
  priority: number;
  /** true if the person has to sign the document with their name */
  withSignature?: boolean;
  /** HTML of the document */
  text?: string;
}

/** Rules for the fields of the profile form. The keys are paths of fields, such as "patientPhone.phoneNumber". */
export type EssentialsConfig = Record<string, { required?: boolean }>;

export const pageValues = globalThis as unknown as SignInPageValues;
