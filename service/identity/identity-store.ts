import { randomInt, randomUUID } from 'node:crypto';
import { localIdentity } from './configuration';
import { type PasswordVerifier, verifierOf } from './password-proof';
import { ServiceError } from './service-error';

/** Part of the user pool's id that is used in the proof of a password. */
export const POOL_NAME = localIdentity.userPools.localhost!.id.split('_')[1]!;

export type SecondFactor = 'SMS_MFA' | 'SOFTWARE_TOKEN_MFA';

export interface Device extends PasswordVerifier {
  isRemembered: boolean;
}

export interface PoolUser {
  /** the e-mail address, with the tenant's prefix if there is one */
  username: string;
  /** id that stays the same when the e-mail address changes */
  sub: string;
  isConfirmed: boolean;
  password: PasswordVerifier;
  attributes: Record<string, string>;
  /** second factors that are turned on, the preferred one first */
  secondFactors: SecondFactor[];
  authenticator?: { secret: string; isVerified: boolean };
  devices: Map<string, Device>;
  /** last code that was sent for each purpose */
  codes: Map<string, string>;
}

interface SentCode {
  username: string;
  /** e-mail address or telephone number */
  to: string;
  code: string;
}

interface NewUser {
  email: string;
  password: string;
  /** by default the e-mail address */
  username?: string;
}

/** Record with a patient's private key, in the format of the key table. */
export interface KeyItem {
  id: { S: string };
  [field: string]: { S: string };
}

/** Accounts of the identity service, and the table with the patients' private keys. */
export class IdentityStore {
  /** Delivers a code. It is printed to the console, because no mails or text messages are sent. */
  onCode = ({ to, code }: SentCode): void => console.log(`Code for ${to}: ${code}`);
  /** records with private keys, by their owner's id in the identity pool */
  readonly keyTable = new Map<string, KeyItem>();
  /** Ids in the identity pool. The key for a `PoolUser` is its `sub`. The key for anybody else consists of the sign-in
   *  provider's name and the person's id there. */
  private readonly identities = new Map<string, string>();
  private readonly users = new Map<string, PoolUser>();
  private readonly tokens = new Map<string, PoolUser>();
  private readonly sent: SentCode[] = [];

  /** Creates a user, who can't sign in before `confirm` is called. */
  createUser({ email, password, username = email }: NewUser): PoolUser {
    if (this.users.has(username)) throw new ServiceError('UsernameExistsException', 'User already exists');
    const user: PoolUser = {
      username,
      sub: randomUUID(),
      isConfirmed: false,
      password: passwordOf(username, password),
      attributes: { email },
      secondFactors: [],
      devices: new Map(),
      codes: new Map(),
    };
    this.users.set(username, user);
    return user;
  }

  confirm(username: string): void {
    const user = this.user(username);
    user.isConfirmed = true;
    user.attributes.email_verified = 'true';
  }

  removeUser(username: string): void {
    this.users.delete(username);
  }

  user(username: string): PoolUser {
    const user = this.users.get(username);
    if (!user) throw new ServiceError('UserNotFoundException', 'User does not exist.');
    return user;
  }

  setPassword(username: string, password: string): void {
    this.user(username).password = passwordOf(username, password);
  }

  /** Returns the user to whom an ID, access or refresh token belongs, or `undefined`. */
  userOfToken(token: string): PoolUser | undefined {
    const user = this.tokens.get(token);
    return user && this.users.get(user.username) === user ? user : undefined;
  }

  issueToken(user: PoolUser, use: 'id' | 'access' | 'refresh'): string {
    const now = Math.floor(Date.now() / 1000);
    const profile = use === 'id' ? user.attributes : { username: user.username };
    const claims = { ...profile, sub: user.sub, token_use: use, jti: randomUUID(), iat: now, exp: now + 3600 };
    // Tokens need no real signature, because only tokens that are stored here are accepted.
    const token = [{ alg: 'none' }, claims, 'local'].map(encode).join('.');
    this.tokens.set(token, user);
    return token;
  }

  /** Returns the person's id in the identity pool. It is created at the first call and stays the same. */
  identityOf(person: string): string {
    const identity = this.identities.get(person) ?? newIdentity();
    this.identities.set(person, identity);
    return identity;
  }

  hasOwner(identity: string): boolean {
    return [...this.identities.values()].includes(identity);
  }

  /** Stores the private key of a patient. */
  saveKey(username: string, record: { vemoraUserId: string; privateKey: string; publicKey: string }): void {
    const id = this.identityOf(this.user(username).sub);
    const fields = Object.entries(record).map(([name, S]) => [name, { S }]);
    this.keyTable.set(id, { ...Object.fromEntries(fields), id: { S: id } });
  }

  sendCode(user: PoolUser, purpose: string, attribute = 'email'): void {
    const sent = { username: user.username, to: user.attributes[attribute] ?? '', code: String(randomInt(1e5, 1e6)) };
    user.codes.set(purpose, sent.code);
    this.sent.push(sent);
    this.onCode(sent);
  }

  useCode(user: PoolUser, purpose: string, code: string): void {
    if (!code || user.codes.get(purpose) !== code) {
      throw new ServiceError('CodeMismatchException', 'Invalid verification code provided, please try again.');
    }
    user.codes.delete(purpose);
  }

  /** Returns all codes that were sent to a user by e-mail or text message, the newest last. */
  codesFor(username: string): string[] {
    return this.sent.filter((sent) => sent.username === username).map(({ code }) => code);
  }
}

function passwordOf(username: string, password: string): PasswordVerifier {
  // The sign-in page has the same rule. With a stricter rule here, users would learn that their password is refused
  // only after they have filled in all forms.
  if (password.length < 8) {
    throw new ServiceError('InvalidPasswordException', 'Password did not conform with policy: 8 characters');
  }
  return verifierOf(POOL_NAME, username, password);
}

/** Returns a new identity, for a person or for a device without an account. */
export const newIdentity = () => `${localIdentity.region}:${randomUUID()}`;

const encode = (part: object | string) => Buffer.from(JSON.stringify(part)).toString('base64url');
