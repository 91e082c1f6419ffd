import type { CustomData, UserData } from './user-data';

/** The user of the page. Empty `id`: the data is still on its way. */
export interface User extends Omit<UserData, 'id' | 'customData'> {
  id?: string;
  customData: CustomData;
  /** the request that brings the user data, when the page started without */
  configPromise?: Promise<UserData | undefined>;
  /** signed in without an account */
  readonly isAnonymous: boolean;
  /** Reads the user data again. */
  getRefreshPromise(): Promise<UserData | undefined>;
  getFeatureFlag(name: string): Promise<unknown>;
  getUserPrivateKey(): string | undefined;
  /** Reports a missing private-key record and answers false. */
  checkUserKeys(): boolean;
  clearUserPrivateData(): void;
}
