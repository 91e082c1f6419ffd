import { type ClientConfiguration, ownClientConfiguration } from './client-configuration.ts';
import { type FeaturesConfig, featuresConfig } from './features-config.ts';

export type Environment = 'localhost' | 'staging' | 'production';

export interface UiLanguage {
  id: string;
  /** text key of the language's name */
  key: string;
  /** offered as a consultation language */
  cases: boolean;
  /** the name in the language itself */
  text: string;
}

/** Settings of the hosted identity service, by environment. */
interface IdentityConfiguration {
  region: string;
  identityPools: Partial<Record<Environment, string>>;
  userPools: Partial<Record<Environment, { id: string; appClientId: string; tenantId?: string }>>;
  dynamoDbTables: Partial<Record<Environment, string>>;
  /** Where the service answers; without it at the host of its region. */
  endpoint?: Partial<Record<Environment, string>>;
  storePrivateKeyBackend?: boolean;
}

interface Prices {
  urgent: number;
  regular: number;
}

/** Page globals that a deployment or an edition changes. */
export interface PageConfiguration {
  ANALYTICS_ID: string;
  vemoraEnvironment: Environment;
  vemoraBuildVersion: string;
  /** version of the installed application */
  vemoraVersion: string;
  /** the application's page in the store */
  vemoraProducer: string;
  /** host of the service, for pages that the service doesn't serve itself */
  vemoraUrl: string;
  vemoraDomainUrl: string;
  amazonCognitoConfig: IdentityConfiguration;
  weightsPreload: string[];
  weightsPostload: string[];
  mp3WorkerScript: string;
  /** heard until somebody joins an audio call of a group; empty: nothing is heard */
  dialToneAudioSrc: string;
  signalingConfig: Record<
    'apiKey' | 'authDomain' | 'databaseURL' | 'projectId' | 'storageBucket' | 'messagingSenderId',
    string
  >;
  iceServersConfig: { iceServers: RTCIceServer[] };
  webNotficationIcon: string;
  /** empty switches web push off */
  vapidPublicKey: string;
  /** empty switches Safari push off */
  safariPushId: string;
  /** The page runs for a special user with a session of its own. */
  specialUserData: { sessionCookie?: string; location?: string } | null;
  clientConfig: ClientConfiguration;
  featuresConfig: FeaturesConfig;
  /** values of feature flags; the user's own settings lie over them */
  featureFlags: Record<string, unknown>;
  /** care protocols with a tab of their own: the key, a name in several languages, and the path of a 24 by 24 icon */
  tabProtocols: { key: string; name: string; icon: string }[];
  isWhiteLabel: boolean;
  /** Address of the edition's script, such as "/m/clinic.js". It runs when all that it may use is there, before the
   *  application starts running. */
  editionScript: string;
  isVemoraCore: boolean;
  fixedCountryCode: string;
  /** The booking partner's pages stand inside the application, and have tabs of their own. */
  ordavioInApp: boolean;
  /** of the booking partner's site, such as "https://booking.example": only its pages are listened to */
  ordavioOrigin: string;
  supportsApplePass: boolean;
  casesCountries: string[];
  pharmacyCountries: string[];
  /** The public service that tells about illnesses by their code. One that doesn't answer pages of other origins needs a
   *  relay on the own site. Empty: there is none. */
  medicalInfoAddress: string;
  reverseConclusions: string[];
  /** case prices in hundredths, by language and currency */
  pricing: Record<string, Record<string, Prices>>;
  initialMessage: { message?: string; options?: { title?: string } };
  /** the languages that have pages */
  supportedLanguages: UiLanguage[];
  /** dates have the month first; settled when the page's texts are installed */
  us_culture: boolean;
  /** the edition for large screens; set by the page that has one */
  isDesktopApp: boolean;
  /** what the site starts the page for, such as "book" */
  vemoraStartMode?: string;
  /** data of a sign-in through a partner, kept when the user's keys are missing */
  samlVemoData?: string;
  /** A tablet that says it is a desktop computer: what it should say instead. */
  vemoraUserAgent?: string;
  /** set by hand: every step through the history is written to the console */
  debugVemoNavigation?: boolean;
  /** lets a test decide about the connection */
  ___onLine?: boolean;
}

const price = (urgent: number, regular: number): Prices => ({ urgent, regular });

/** The service's own edition. Hosts, ids and keys are set at deployment. */
export const shippedConfiguration: PageConfiguration = {
  ANALYTICS_ID: '',
  vemoraEnvironment: 'production',
  vemoraBuildVersion: '2024-04-02',
  vemoraVersion: '3.0',
  vemoraProducer: 'https://store.vemora.example/patients',
  vemoraUrl: '',
  vemoraDomainUrl: 'https://app.vemora.example',
  amazonCognitoConfig: {
    region: 'us-east-1',
    identityPools: {},
    userPools: {},
    dynamoDbTables: {
      localhost: 'PrivateDataLocalhost',
      staging: 'PrivateDataStaging',
      production: 'PrivateDataProduction',
    },
  },
  weightsPreload: [],
  weightsPostload: [],
  mp3WorkerScript: '',
  dialToneAudioSrc: '',
  signalingConfig: {
    apiKey: '',
    authDomain: '',
    databaseURL: '',
    projectId: '',
    storageBucket: '',
    messagingSenderId: '',
  },
  iceServersConfig: { iceServers: [] },
  webNotficationIcon: 'white/images/notification-icon.png',
  vapidPublicKey: '',
  safariPushId: '',
  specialUserData: null,
  clientConfig: ownClientConfiguration,
  featuresConfig,
  featureFlags: {},
  tabProtocols: [],
  isWhiteLabel: false,
  editionScript: '',
  isVemoraCore: true,
  fixedCountryCode: '',
  ordavioInApp: false,
  ordavioOrigin: '',
  supportsApplePass: false,
  casesCountries: [],
  pharmacyCountries: ['bg'],
  medicalInfoAddress: '',
  reverseConclusions: ['cannotHelp', 'visitDoctor'],
  pricing: {
    BG: { BGN: price(4500, 3000), USD: price(2700, 1800), EUR: price(2300, 1600) },
    EN: { BGN: price(6000, 4000), USD: price(3600, 2400), EUR: price(3100, 2100) },
    DE: { BGN: price(6000, 4000), USD: price(3600, 2400), EUR: price(3100, 2100) },
  },
  initialMessage: {},
  supportedLanguages: [
    { id: 'bg', key: 'bulgarian', cases: true, text: 'Български' },
    { id: 'de', key: 'german', cases: false, text: 'Deutsch' },
    { id: 'en', key: 'english', cases: true, text: 'English' },
  ],
  us_culture: false,
  isDesktopApp: false,
};
