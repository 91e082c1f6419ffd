// A user without an account who gets one takes the private key along. The device remembers that until it is done.
const IDENTITY = 'anonymousIdentityId';
const PENDING = 'pendingAnonymousUpdate';

export interface Account {
  provider?: string;
  email?: string;
}

/** The identity of this device's user without an account. */
export const anonymousIdentity = {
  get: () => localStorage.getItem(IDENTITY),
  set: (id: string) => localStorage.setItem(IDENTITY, id),
};

/** The next sign-in to this account moves the anonymous user's key to it. */
export function expectUpgrade({ provider, email }: Account): void {
  localStorage.setItem(PENDING, JSON.stringify({ provider, email }));
}

export function isUpgradeExpected({ provider, email }: Account): boolean {
  return localStorage.getItem(PENDING) === JSON.stringify({ provider, email });
}

export function finishUpgrade(): void {
  localStorage.removeItem(IDENTITY);
  cancelUpgrade();
}

/** The anonymous user stays as they are. */
export const cancelUpgrade = () => localStorage.removeItem(PENDING);
