import type { UserData } from '../src/shell/user/user-data';
import type { Patient } from './world';

/** Data that the application receives after a sign-in. */
export interface SignInData extends UserData {
  userPublicKey?: string;
  termsAccepted: boolean;
  isNewUser: boolean;
  loginInfo: { provider: string; email: string; realEmail: string; anonymousUpdated: boolean; profileData: object };
}

/** Returns the data with which the form for new patients is filled in. */
function profileData(patient: Patient) {
  const [profile] = patient.records('profile');
  if (!profile) return {};
  const { firstName, lastName, fullName, birthDate, personalEmail, patientPhone, sex, coreSharedProfile } = profile;
  return { firstName, lastName, fullName, birthDate, personalEmail, patientPhone, sex, coreSharedProfile };
}

/** Returns the data of the signed-in user that pages load at their start. */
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
