import type { KeyUserData } from '../../platform/identity/key-choice';

/** Data about the signed-in user. The page reads it from the server at the start, and when it returns to the
 *  foreground. */
export interface UserData extends KeyUserData {
  /** can also be a number, so compare ids as texts */
  id: string;
  /** time of the last change of each collection on the server */
  dates: Record<string, string>;
  customData?: CustomData;
  sendNotifications?: boolean;
  language?: string;
  version?: string;
  requiresUpdate?: boolean;
  appInfo?: { versions: Record<string, string> };
  connectToMD?: boolean;
  medicineHtmlsBasePath?: string;
  labPanelsVersion?: string;
  conditionInfoVersion?: string;
  /** id and password with which an anonymous user signs in again */
  user?: object;
  deliveredPrivateKey?: object;
  isShare?: boolean;
  dataVisible?: boolean;
  profileVisible?: boolean;
  isTestUser?: boolean;
}

/** The server's settings for one user. Features declare further ones in their own code. */
export interface CustomData {
  isReadOnly?: boolean;
  mfaEnabled?: boolean;
  userHasDevice?: boolean;
  featureFlags?: Record<string, unknown>;
  profileOrdavioData?: object;
  systemPropertyTags?: object;
}

/** Returns the user data as it may be stored on the device. Private keys are left out, because they are stored in a
 *  protected place. */
export function withoutPrivateKeys({ newSecurityKey, deliveredPrivateKey, loginInfo, ...data }: UserData): UserData {
  if (!loginInfo) return data;
  const { deliveredPrivateKey: _, ...rest } = loginInfo;
  return { ...data, loginInfo: rest };
}
