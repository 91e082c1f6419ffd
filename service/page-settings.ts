import type { PageConfiguration } from '../src/config';
import { localIdentity } from './identity';
import { providerSettings } from './providers/settings';
import type { World } from './world';

type MenuConfig = PageConfiguration['featuresConfig']['menuConfig'];

/** Settings of a page. Those that are missing keep the application's default. */
type PageSettings = Omit<Partial<PageConfiguration>, 'featuresConfig'> & {
  featuresConfig: { menuConfig: Partial<MenuConfig> };
};

/** Settings of the application's pages that a clinic can change. */
export const usualSettings: PageSettings = {
  ordavioInApp: true,
  casesCountries: ['bg', 'gb'],
  // Kinds of a doctor's conclusion that the patient can't rate.
  reverseConclusions: ['cannotHelp', 'visitDoctor', 'patientPrescription', 'treatmentPlanConclusion'],
  featuresConfig: { menuConfig: { favoriteDoctorsVisible: true } },
  featureFlags: {
    enableFamilyAccounts: true,
    enableRelatedAccounts: true,
    showBotOnMessages: true,
    defaultUnits: { isImperial: false, allowUserToChangeUnits: true },
  },
};

/** Returns the addresses of this service, and of the outside systems that it simulates. */
export const placeSettings = (site: string, bookingPort: number): Partial<PageConfiguration> => ({
  vemoraEnvironment: 'localhost',
  vemoraUrl: new URL(site).host,
  vemoraDomainUrl: site,
  ordavioOrigin: `http://${new URL(site).hostname}:${bookingPort}`,
  // Address of the service that describes an illness by its code.
  medicalInfoAddress: '/medical-info',
  amazonCognitoConfig: localIdentity,
  signalingConfig: {
    apiKey: 'local',
    authDomain: '',
    projectId: 'calls',
    storageBucket: '',
    messagingSenderId: '',
    databaseURL: `${site}/?ns=calls`,
  },
});

export const signInSettings = (site: string) => ({
  ...providerSettings(site),
  ipLookup: { url: '/ip-lookup', apiKey: '' },
});

/** Returns the settings for pages on a phone, which need the full address of the service. */
export const phonePlaces = (site: string, bookingPort: number) => ({
  ...placeSettings(site, bookingPort),
  ...signInSettings(site),
  amazonCognitoConfig: { ...localIdentity, endpoint: { localhost: `${site}/identity` } },
  ipLookup: { url: `${site}/ip-lookup`, apiKey: '' },
});

/** Returns the values for the page behind a link to shared records. */
export function shareValues(world: World, shareId: string) {
  const share = world.shared(shareId)?.share;
  if (!share) return;
  const { dataVisibilityType, profileVisible } = share;
  return { vemo: { id: shareId, isShare: true, dataVisible: dataVisibilityType !== 3, profileVisible, dates: {} } };
}
