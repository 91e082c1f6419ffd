import type { PageConfiguration } from '../src/config';
import { localIdentity } from './identity';
import { providerSettings } from './providers/settings';
import type { Patient, World } from './world';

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
export const placeSettings = (host: string, bookingPort: number): Partial<PageConfiguration> => ({
  vemoraEnvironment: 'localhost',
  vemoraUrl: host,
  vemoraDomainUrl: `http://${host}`,
  ordavioOrigin: `http://${new URL(`http://${host}`).hostname}:${bookingPort}`,
  // Answers what an illness is, by its code.
  medicalInfoAddress: '/medical-info',
  amazonCognitoConfig: localIdentity,
  signalingConfig: {
    apiKey: 'local',
    authDomain: '',
    projectId: 'calls',
    storageBucket: '',
    messagingSenderId: '',
    databaseURL: `http://${host}/?ns=calls`,
  },
});

export const signInSettings = (host: string) => ({
  ...providerSettings(host),
  ipLookup: { url: '/ip-lookup', apiKey: '' },
});

/** The sign-in page is told who is signed in already, and what belongs to the link of an e-mail. */
export const signInValues = (visitor?: Patient, emailData?: object) => ({
  ...(visitor && { isLoggedUser: true, loggedUserId: visitor.id }),
  ...(emailData && { userEmailCodeData: JSON.stringify(emailData) }),
});

/** Pages that lie on a phone know the service only by whole addresses. */
export const phonePlaces = (host: string, bookingPort: number) => ({
  ...placeSettings(host, bookingPort),
  ...signInSettings(host),
  amazonCognitoConfig: { ...localIdentity, endpoint: { localhost: `http://${host}/identity` } },
  ipLookup: { url: `http://${host}/ip-lookup`, apiKey: '' },
});

/** A page that was opened by the link of a share shows that share and needs no account. */
export function shareValues(world: World, shareId: string) {
  const share = world.shared(shareId)?.share;
  if (!share) return {};
  const { dataVisibilityType, profileVisible } = share;
  return { vemo: { id: shareId, isShare: true, dataVisible: dataVisibilityType !== 3, profileVisible, dates: {} } };
}
