import { menuConfig } from './menu-config.ts';
import { ordavioEssentials } from './ordavio-essentials.ts';

/** Words of an edition, in the place of others in all texts. */
export interface Replacement {
  /** source of a regular expression */
  old: string;
  /** may refer to groups of the match */
  new: string;
  /** keys of texts that stay as they are */
  skipLocals?: string[];
}

/** Settings of features. The values are those of the service's own edition; other editions write others. */
export const featuresConfig = {
  editPdfEnabled: true,
  emailVerification: false,
  emailVerificationLinkOnly: false,
  /** "us" or "uk"; empty lets the device's time zone decide */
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
  /** display units: 0 US, 1 metric, null by language */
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
  /** the same for the sign-in page, whose texts otherwise stay as they are */
  signInReplacements: null as Replacement[] | null,
  emailTemplatesConsistentLinksType: '',
  extendedAppointmentPaymentTime: 1_800_000,
  vemoraSearchVisible: true,
  /** choices of the essentials form's patient source */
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
  /** where prescriptions can be sent; without a logo its name is shown */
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
  /** only set by test builds */
  testWhiteLabel: false,
};

export type FeaturesConfig = typeof featuresConfig;
