import { type ClientConfiguration, ownClientConfiguration } from './client-configuration.ts';
import { type FeaturesConfig, featuresConfig } from './features-config.ts';

export type Environment = 'localhost' | 'staging' | 'production';

export interface UiLanguage {
  id: string;
  /** key of the language's name in `texts` */
  key: string;
  /** true if patients can choose this language for a consultation */
  cases: boolean;
  /** name of the language, written in that language */
  text: string;
}

/** Settings of the hosted identity service, by environment. */
interface IdentityConfiguration {
  region: string;
  identityPools: Partial<Record<Environment, string>>;
  userPools: Partial<Record<Environment, { id: string; appClientId: string; tenantId?: string }>>;
  dynamoDbTables: Partial<Record<Environment, string>>;
  /** address of the identity service, if it isn't the usual address for `region` */
  endpoint?: Partial<Record<Environment, string>>;
  storePrivateKeyBackend?: boolean;
}

interface Prices {
  urgent: number;
  regular: number;
}

/** Globals of the page that a deployment or a clinic's edition can change. */
export interface PageConfiguration {
  ANALYTICS_ID: string;
  vemoraEnvironment: Environment;
  vemoraBuildVersion: string;
  /** version of the installed application */
  vemoraVersion: string;
  /** Address of the application's page in the app store. A phone opens it if the application is too old for the
   *  service. */
  vemoraProducer: string;
  /** host of the service, for pages that are loaded from another host */
  vemoraUrl: string;
  vemoraDomainUrl: string;
  amazonCognitoConfig: IdentityConfiguration;
  weightsPreload: string[];
  weightsPostload: string[];
  mp3WorkerScript: string;
  /** sound that is played until somebody joins a group's audio call; empty for none */
  dialToneAudioSrc: string;
  signalingConfig: Record<
    'apiKey' | 'authDomain' | 'databaseURL' | 'projectId' | 'storageBucket' | 'messagingSenderId',
    string
  >;
  iceServersConfig: { iceServers: RTCIceServer[] };
  webNotficationIcon: string;
  /** public key for web push; if empty, web push is off */
  vapidPublicKey: string;
  /** id for Safari's push notifications; if empty, they are off */
  safariPushId: string;
  /** Set if the user looks at somebody else's health records. By the value `sessionCookie`, the service recognises the
   *  requests of this visit. The service sends this value only with the first page that a browser tab opens, so the
   *  application keeps it in the tab's session storage for later pages. */
  specialUserData: { sessionCookie?: string; location?: string } | null;
  clientConfig: ClientConfiguration;
  featuresConfig: FeaturesConfig;
  /** default values of feature flags; the user's own settings override them */
  featureFlags: Record<string, unknown>;
  /** Care protocols that have their own tab. `name` can contain several languages, such as "en: Back, de: Rücken".
   *  `icon` is the SVG path of a 24 by 24 icon. */
  tabProtocols: { key: string; name: string; icon: string }[];
  isWhiteLabel: boolean;
  /** Address of a clinic's script, such as "/m/clinic.js". The script runs once everything that it may use is loaded,
   *  but before the application starts. */
  editionScript: string;
  isVemoraCore: boolean;
  fixedCountryCode: string;
  /** true: the booking partner's pages are shown inside the application, with tabs of their own */
  ordavioInApp: boolean;
  /** origin of the booking partner's site, such as "https://booking.example"; messages from other sites are ignored */
  ordavioOrigin: string;
  supportsApplePass: boolean;
  casesCountries: string[];
  pharmacyCountries: string[];
  /** Address of a public service with information about illnesses. It must accept requests from the page's origin. */
  medicalInfoAddress: string;
  reverseConclusions: string[];
  /** prices of a consultation by language and then by currency, in the smallest unit of the currency, such as cents */
  pricing: Record<string, Record<string, Prices>>;
  initialMessage: { message?: string; options?: { title?: string } };
  /** languages in which the application's pages exist */
  supportedLanguages: UiLanguage[];
  /** True if dates begin with the month. `install-texts.ts` sets this field. */
  us_culture: boolean;
  /** true in the desktop version of the page; the desktop version sets this variable itself */
  isDesktopApp: boolean;
  /** purpose for which the site opens the page, such as "book" */
  vemoraStartMode?: string;
  /** Data that a partner's site has passed on about the user. If the user's private key isn't on the device, the
   *  application usually has to leave this page and open the sign-in page. Before that, `checkUserKeys` stores the data
   *  on the device, so that it isn't lost with this page. */
  samlVemoData?: string;
  /** corrected user agent for a tablet whose browser pretends to run on a desktop computer */
  vemoraUserAgent?: string;
  /** Set this by hand to log each step through the browser's history. */
  debugVemoNavigation?: boolean;
  /** lets a test decide whether the page counts as online */
  ___onLine?: boolean;
}

const price = (urgent: number, regular: number): Prices => ({ urgent, regular });

/** Configuration of the service's own edition. Hosts, ids and keys are empty or only examples: each deployment sets its
 *  own. */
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
