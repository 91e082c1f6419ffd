import type { KeyUserData } from '../../platform/identity/key-choice';

/** What the server tells of the signed-in user when a page starts and when it comes to the front again. */
export interface UserData extends KeyUserData {
  /** text or number: compare as texts */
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
  /** record of an anonymous user: works as a credential */
  user?: object;
  /** another place where a private key can come along */
  deliveredPrivateKey?: object;
  isShare?: boolean;
  dataVisible?: boolean;
  profileVisible?: boolean;
  isTestUser?: boolean;
}

/** The server's settings for one user. Features declare theirs beside their code. */
export interface CustomData {
  isReadOnly?: boolean;
  mfaEnabled?: boolean;
  userHasDevice?: boolean;
  featureFlags?: Record<string, unknown>;
  profileOrdavioData?: object;
  systemPropertyTags?: object;
}

/** The user data as it may lie on the device: private keys have a protected place of their own. */
export function withoutPrivateKeys({ newSecurityKey, deliveredPrivateKey, loginInfo, ...data }: UserData): UserData {
  if (!loginInfo) return data;
  const { deliveredPrivateKey: _, ...rest } = loginInfo;
  return { ...data, loginInfo: rest };
}
