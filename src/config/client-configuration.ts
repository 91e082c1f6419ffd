/** Names, web addresses and colours of the application. A clinic's edition has its own. */
export interface ClientConfiguration {
  /** host of the application */
  domainName: string;
  sessionCookieName: string;
  appAppleUrl: string;
  appAndroidUrl: string;
  /** web address of the doctors' application, and its pages in the stores of Apple and Android */
  otherAppUrl: string;
  otherAppAppleUrl: string;
  otherAppAndroidUrl: string;
  /** Functions that return addresses of pages on the company's site, in the language of the application's page. The
   *  address is empty if the site has no such page. */
  ourDoctorsLink: () => string;
  vemoraSitePage: () => string;
  termsLink: () => string;
  privacyPolicyLink: () => string;
  voucherHelpLink: () => string;
  /** web address that only scripts of clinics read */
  getVemoraLink: string;
  uiSettings: { color1: string };
  productName: string;
  mdProductName: string;
  companySiteUrl?: string;
  supportEmail?: string;
  /** `largeDbItems` has the names of the collections that are cached in the browser's database. All others are cached
   *  in the local storage. */
  featureSettings: { largeDbItems: string[] };
  appDomain?: string;
  /** True if a clinic's own module opens the video calls that take place on external video services. The clinic's
   *  script registers this module under the name "customVideoCalls". */
  useCustomVideoLib?: boolean;
  /** host of the booking partner's main site */
  ordavioMainSite?: string;
  nobrixURLProd?: string;
  nobrixURLStage?: string;
}

const noLink = () => '';

/** Values for all settings that a clinic's edition leaves out. */
export const emptyClientConfiguration: ClientConfiguration = {
  domainName: '',
  sessionCookieName: '',
  appAppleUrl: '',
  appAndroidUrl: '',
  otherAppUrl: '',
  otherAppAppleUrl: '',
  otherAppAndroidUrl: '',
  ourDoctorsLink: noLink,
  vemoraSitePage: noLink,
  termsLink: noLink,
  privacyPolicyLink: noLink,
  voucherHelpLink: noLink,
  getVemoraLink: '',
  uiSettings: { color1: '#01BFA5' },
  productName: '',
  mdProductName: '',
  featureSettings: {
    largeDbItems: [
      'allProtocols',
      'installedProtocols',
      'activeConditions',
      'activeTreatments',
      'avatars',
      'thumbnails',
    ],
  },
};

const companySiteUrl = 'https://vemora.example';
const sitePage = (path: string) => () => `${companySiteUrl}/${document.documentElement.lang}${path}`;

/** Configuration of the service's own edition. */
export const ownClientConfiguration: ClientConfiguration = {
  ...emptyClientConfiguration,
  domainName: 'app.vemora.example',
  sessionCookieName: 'vemora',
  appAppleUrl: 'https://apple-store.vemora.example/patients',
  appAndroidUrl: 'https://store.vemora.example/patients',
  otherAppUrl: 'https://md.vemora.example',
  otherAppAppleUrl: 'https://apple-store.vemora.example/doctors',
  otherAppAndroidUrl: 'https://store.vemora.example/doctors',
  ourDoctorsLink: sitePage('/patients/our-doctors#whats-next'),
  vemoraSitePage: sitePage('/patients'),
  termsLink: sitePage('/terms'),
  privacyPolicyLink: sitePage('/privacy-policy'),
  voucherHelpLink: sitePage('/patients/vemora-voucher'),
  getVemoraLink: `${companySiteUrl}/bg/patients/get-vemora`,
  productName: 'Vemora',
  mdProductName: 'Vemora MD',
  companySiteUrl,
  supportEmail: 'support@vemora.example',
  ordavioMainSite: 'ordavio.example',
};

/** Sample of a clinic's edition, for trials on a developer's machine. */
export const testClientConfiguration: ClientConfiguration = {
  ...emptyClientConfiguration,
  sessionCookieName: 'test',
  uiSettings: { color1: '#404041' },
  productName: 'Patients Test',
  mdProductName: 'Specialists Test',
  companySiteUrl: '',
  supportEmail: 'test-support@vemora.example',
};
