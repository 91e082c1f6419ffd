/** Names, addresses and looks of the edition. */
export interface ClientConfiguration {
  /** host of the application */
  domainName: string;
  sessionCookieName: string;
  appAppleUrl: string;
  appAndroidUrl: string;
  /** the doctors' application: web, Apple, Android */
  otherAppUrl: string;
  otherAppAppleUrl: string;
  otherAppAndroidUrl: string;
  /** Links into the company site, in the page's language. Empty: the edition has no such page. */
  ourDoctorsLink: () => string;
  vemoraSitePage: () => string;
  termsLink: () => string;
  privacyPolicyLink: () => string;
  voucherHelpLink: () => string;
  getVemoraLink: string;
  uiSettings: { color1: string };
  productName: string;
  mdProductName: string;
  companySiteUrl?: string;
  supportEmail?: string;
  /** collections that are kept in the browser's database */
  featureSettings: { largeDbItems: string[] };
  appDomain?: string;
  /** group calls run through the outside call frame */
  useCustomVideoLib?: boolean;
  /** host of the booking platform's main site, whose accounts aren't linked */
  ordavioMainSite?: string;
  nobrixURLProd?: string;
  nobrixURLStage?: string;
}

const noLink = () => '';

/** What holds for an edition that brings its own values and leaves some out. */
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

/** The service's own edition. */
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

/** Shows on a developer's machine what an edition changes. */
export const testClientConfiguration: ClientConfiguration = {
  ...emptyClientConfiguration,
  sessionCookieName: 'test',
  uiSettings: { color1: '#404041' },
  productName: 'Patients Test',
  mdProductName: 'Specialists Test',
  companySiteUrl: '',
  supportEmail: 'test-support@vemora.example',
};
