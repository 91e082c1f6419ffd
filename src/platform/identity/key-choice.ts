import {
  AlreadyExistingDataError,
  DifferentPublicKeyError,
  MissingPrivateKeyError,
} from '../private-key/private-key-error';
import type { UserPrivateData } from '../private-key/private-key-store';
import type { Account } from './anonymous-upgrade';
import type { KeyPair } from './key-server';

/** Part of the user data that the server sends at a sign-in: everything that concerns the private key. */
export interface KeyUserData {
  id: string | number;
  /** public key that the server has stored for the user */
  userPublicKey?: string | null;
  /** new key pair, in case the user needs one */
  newSecurityKey?: KeyPair | null;
  loginInfo?: KeyLoginInfo | null;
}

interface KeyLoginInfo extends Account {
  /** true if this sign-in has given the anonymous user an account */
  anonymousUpdated?: boolean;
  /** complete private-key record, if the server issues it itself */
  deliveredPrivateKey?: UserPrivateData | null;
}

export const hasServerKey = ({ publicKey }: Partial<KeyPair>, { userPublicKey }: KeyUserData): boolean =>
  (publicKey || '') === (userPublicKey || '');

/** Checks whether the `record` from the key table can be used for this user, and returns it. Returns undefined if a new
 *  record must be created. Throws if the record is missing although the user has a public key, or if it doesn't fit the
 *  user and must not be replaced. */
export function chooseRecord(
  record: UserPrivateData | undefined,
  userData: KeyUserData,
  identityId: string,
  mayReplace: boolean,
): UserPrivateData | undefined {
  if (!record) {
    // The user has a public key, but the record with the private key is missing. Returning undefined would make the
    // caller create a new pair of keys, which would replace the existing one.
    if (userData.userPublicKey) throw new MissingPrivateKeyError(identityId);
    return undefined;
  }
  const isOwn = record.vemoraUserId === String(userData.id);
  if (isOwn && (hasServerKey(record, userData) || !userData.userPublicKey)) return record;
  if (mayReplace) return undefined;
  throw isOwn ? new DifferentPublicKeyError() : new AlreadyExistingDataError();
}
