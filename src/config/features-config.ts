import { menuConfig } from './menu-config.ts';
import { ordavioEssentials } from './ordavio-essentials.ts';

/** Rule by which a clinic's edition replaces words in the texts of the application. */
export interface Replacement {
  /** source of a regular expression */
  old: string;
  /** new text, which may refer to groups of the match */
  new: string;
  /** keys of texts in which nothing is replaced */
  skipLocals?: string[];
}

/** Settings of features. These are the values of the service's own edition; a clinic's edition can override them. */
export const featuresConfig = {
  editPdfEnabled: true,
  emailVerification: false,
  emailVerificationLinkOnly: false,
  /** Format of dates: "us" begins with the month, "uk" with the day. If empty, it is "us" on devices in an American
   *  time zone, and "uk" on all others. */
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
  /** Rules for the texts of the sign-in page. `localReplacements` don't apply there. */
  signInReplacements: null as Replacement[] | null,
  emailTemplatesConsistentLinksType: '',
  extendedAppointmentPaymentTime: 1_800_000,
  vemoraSearchVisible: true,
  /** Ways in which patients may have heard of the service. `showExtraField` adds an input for details. */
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
  /** true: on a developer's machine, the page uses `testClientConfiguration` */
  testWhiteLabel: false,
};

export type FeaturesConfig = typeof featuresConfig;
