import type { UserData } from '../src/shell/user/user-data';
import type { Patient } from './world';

/** How the application is told of a sign-in. */
export interface SignInData extends UserData {
  userPublicKey?: string;
  termsAccepted: boolean;
  isNewUser: boolean;
  loginInfo: { provider: string; email: string; realEmail: string; anonymousUpdated: boolean; profileData: object };
}

/** What the form of a new patient is filled with. */
function profileData(patient: Patient) {
  const [profile] = patient.records('profile');
  if (!profile) return {};
  const { firstName, lastName, fullName, birthDate, personalEmail, patientPhone, sex, coreSharedProfile } = profile;
  return { firstName, lastName, fullName, birthDate, personalEmail, patientPhone, sex, coreSharedProfile };
}

/** What pages learn of the signed-in user when they start. */
export function userData(patient: Patient, isNewUser = false): SignInData {
  const { id, dates, customData, sendNotifications, language, email, provider, publicKey, termsAccepted } = patient;
  return {
    id,
    dates,
    customData,
    sendNotifications,
    language,
    version: '3.0',
    requiresUpdate: false,
    appInfo: { versions: {} },
    connectToMD: false,
    medicineHtmlsBasePath: '/medicines',
    labPanelsVersion: '1',
    conditionInfoVersion: '1',
    userPublicKey: publicKey,
    termsAccepted,
    isNewUser,
    loginInfo: {
      provider,
      email,
      realEmail: email,
      anonymousUpdated: patient.wasAnonymous,
      profileData: profileData(patient),
    },
    ...(patient.anonymousPass && { user: { id, anonymousPass: patient.anonymousPass, language } }),
  };
}
