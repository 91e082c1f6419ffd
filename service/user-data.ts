import type { UserData } from '../src/shell/user/user-data';
import type { Patient } from './world';

/** How the application is told of a sign-in. */
export interface SignInData extends UserData {
  userPublicKey?: string;
  termsAccepted: boolean;
  isNewUser: boolean;
  loginInfo: { provider: string; email: string; realEmail: string };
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
    loginInfo: { provider, email, realEmail: email },
    ...(patient.anonymousPass && { user: { id, anonymousPass: patient.anonymousPass, language } }),
  };
}
