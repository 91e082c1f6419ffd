import type { PageConfiguration } from '../src/config';
import { localIdentity } from './identity';
import { providerSettings } from './providers/settings';
import type { World } from './world';

type MenuConfig = PageConfiguration['featuresConfig']['menuConfig'];

/** What a page isn't told is as it was shipped. */
type PageSettings = Omit<Partial<PageConfiguration>, 'featuresConfig'> & {
  featuresConfig: { menuConfig: Partial<MenuConfig> };
};

/** What this deployment sets on the application's pages, and a clinic may change. */
export const usualSettings: PageSettings = {
  ordavioInApp: true,
  casesCountries: ['bg', 'gb'],
  // Patients rate a consultation once, by its diagnosis, and not again below each plan and prescription.
  reverseConclusions: ['cannotHelp', 'visitDoctor', 'patientPrescription', 'treatmentPlanConclusion'],
  featuresConfig: { menuConfig: { favoriteDoctorsVisible: true } },
  featureFlags: {
    enableFamilyAccounts: true,
    enableRelatedAccounts: true,
    showBotOnMessages: true,
    defaultUnits: { isImperial: false, allowUserToChangeUnits: true },
  },
};

/** Where its pages find what is outside: everything is a stand-in on the same machine. */
export const placeSettings = (site: string, bookingPort: number): Partial<PageConfiguration> => ({
  vemoraEnvironment: 'localhost',
  vemoraUrl: new URL(site).host,
  vemoraDomainUrl: site,
  ordavioOrigin: `http://${new URL(site).hostname}:${bookingPort}`,
  // Answers what an illness is, by its code.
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

/** Pages that lie on a phone know the service only by whole addresses. */
export const phonePlaces = (site: string, bookingPort: number) => ({
  ...placeSettings(site, bookingPort),
  ...signInSettings(site),
  amazonCognitoConfig: { ...localIdentity, endpoint: { localhost: `${site}/identity` } },
  ipLookup: { url: `${site}/ip-lookup`, apiKey: '' },
});

/** A page that was opened by the link of a share shows that share and needs no account. Nothing when there is none. */
export function shareValues(world: World, shareId: string) {
  const share = world.shared(shareId)?.share;
  if (!share) return;
  const { dataVisibilityType, profileVisible } = share;
  return { vemo: { id: shareId, isShare: true, dataVisible: dataVisibilityType !== 3, profileVisible, dates: {} } };
}
