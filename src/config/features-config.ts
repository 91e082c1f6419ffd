import { menuConfig } from './menu-config.ts';
import { ordavioEssentials } from './ordavio-essentials.ts';

/** Replacement of words in all texts, for a clinic's edition. */
export interface Replacement {
  /** source of a regular expression */
  old: string;
  /** new text, which may refer to groups of the match */
  new: string;
  /** keys of texts that stay as they are */
  skipLocals?: string[];
}

/** Settings of features. These are the values of the service's own edition; a clinic's edition can override them. */
export const featuresConfig = {
  editPdfEnabled: true,
  emailVerification: false,
  emailVerificationLinkOnly: false,
  /** "us" or "uk"; if empty, the device's time zone decides */
  dateFormatStyle: '',
  ordavioIntegrationEnabled: false,
  enableSubscriptions: false,
  enablePromotionCodes: false,
  enableSubscriptionsPromotionCodes: false,
  enableSubscriptionsSelfSubscribe: false,
  enableFamilyAccounts: false,
  enableFamilyAccountsContacts: false,
  enableRatings: true,
  ordavioEssentials,
  inPersonAppointmentsThreadsEnabled: false,
  profileMiddleNameEnabled: false,
  /** Default units: 0 for US units, 1 for metric ones, null if the language decides. They apply until the user chooses
   *  others. */
  defaultUnits: { weightUnit: null, heightUnit: null, temperatureUnit: null, bloodGlucoseUnit: null } as Record<
    'weightUnit' | 'heightUnit' | 'temperatureUnit' | 'bloodGlucoseUnit',
    0 | 1 | null
  >,
  defaultSelectedWeight: 0,
  defaultSelectedHeight: 0,
  ordavioSharedFields: {
    regions: false,
    eligibility_region: '',
    insurances: false,
    multipleInsurances: false,
    eligibility_insurance: '',
  },
  timezoneSupport: false,
  localReplacements: null as Replacement[] | null,
  /** replacements for the sign-in page, to which `localReplacements` don't apply */
  signInReplacements: null as Replacement[] | null,
  emailTemplatesConsistentLinksType: '',
  extendedAppointmentPaymentTime: 1_800_000,
  vemoraSearchVisible: true,
  /** Options in the form of essential data with which patients tell where they come from. `showExtraField` adds an
   *  input for details. */
  patientSources: [] as { name: string; showExtraField?: boolean }[],
  menuConfig,
  appointmentNotesEnabled: false,
  appsFlyer: {
    android: { devKey: '', isDebug: false },
    ios: { devKey: '', isDebug: false, appId: '', waitForATTUserAuthorization: 0 },
  },
  showBotOnMessages: true,
  showLoginMessage: true,
  disableDeleteData: false,
  prescriptionsEnabled: false,
  patientImagesCategories: [
    {
      name: '',
      titleKey: 'imagesAndDocumentsTitle',
      descriptionKey: 'imagesDocumentsSectionDescription',
      appearHereKey: 'medicalImagesAndDocsAppearHere',
      icon: 'profile-images',
    },
  ],
  /** Pharmacy to which prescriptions can be sent. Its name is shown if there is no logo. */
  partnerPharmacy: { name: 'Vemora Pharmacy', website: 'https://pharmacy.vemora.example', logo: '' },
  photonIntegrationEnabled: false,
  defaultResponseTime: 'Standard',
  externalPrescriptionMailMode: true,
  useCoreAddressFields: true,
  patientSensitiveFields: [
    'patientPhone',
    'personalEmail',
    'coreSharedProfile.region',
    'coreSharedProfile.state',
    'coreSharedProfile.address',
    'coreSharedProfile.address2',
    'coreSharedProfile.city',
    'coreSharedProfile.zipCode',
  ],
  doseSpotSpecificFields: [] as string[],
  payments: { displayDiscountPrice: false },
  /** Set by test builds only. On a developer's machine, the page then uses `testClientConfiguration`. */
  testWhiteLabel: false,
};

export type FeaturesConfig = typeof featuresConfig;
