import {
  AlreadyExistingDataError,
  DifferentPublicKeyError,
  MissingPrivateKeyError,
} from '../private-key/private-key-error';
import type { UserPrivateData } from '../private-key/private-key-store';
import type { Account } from './anonymous-upgrade';
import type { KeyPair } from './key-server';

/** What the server tells of a user who signs in, as far as the private key is concerned. */
export interface KeyUserData {
  id: string | number;
  /** the key that the server holds for the user */
  userPublicKey?: string | null;
  /** a fresh pair, in case the user needs one */
  newSecurityKey?: KeyPair | null;
  loginInfo?: KeyLoginInfo | null;
}

interface KeyLoginInfo extends Account {
  /** this sign-in turned the anonymous user into an account */
  anonymousUpdated?: boolean;
  /** a whole record issued by the server */
  deliveredPrivateKey?: UserPrivateData | null;
}

export const hasServerKey = ({ publicKey }: Partial<KeyPair>, { userPublicKey }: KeyUserData): boolean =>
  (publicKey || '') === (userPublicKey || '');

/** Answers the key table's record when it serves the user, nothing when the user needs a new one.
 *  On a developer's machine a record that doesn't fit is replaced; elsewhere that would lose a patient's key. */
export function chooseRecord(
  record: UserPrivateData | undefined,
  userData: KeyUserData,
  identityId: string,
  mayReplace: boolean,
): UserPrivateData | undefined {
  if (!record) {
    if (userData.userPublicKey) throw new MissingPrivateKeyError(identityId);
    return undefined;
  }
  const isOwn = record.vemoraUserId === String(userData.id);
  if (isOwn && (hasServerKey(record, userData) || !userData.userPublicKey)) return record;
  if (mayReplace) return undefined;
  throw isOwn ? new DifferentPublicKeyError() : new AlreadyExistingDataError();
}
