// Remembers that an anonymous user has got an account, to which their private key must still be moved.

export interface Account {
  provider?: string;
  email?: string;
}

/** Adapter for one value that is stored on the device. */
export interface KeptValue<Value> {
  read(): Value | undefined;
  write(value: Value): void;
  remove(): void;
}

export interface UpgradeValues {
  /** identity of this device's anonymous user */
  anonymousIdentityId: KeptValue<string>;
  pendingAnonymousUpdate: KeptValue<Account>;
}

/** Remembers the new account, so that the next sign-in to it moves the anonymous user's key there. */
export function expectUpgrade({ pendingAnonymousUpdate }: UpgradeValues, { provider, email }: Account): void {
  pendingAnonymousUpdate.write({ provider, email });
}

export function isUpgradeExpected({ pendingAnonymousUpdate }: UpgradeValues, { provider, email }: Account): boolean {
  const expected = pendingAnonymousUpdate.read();
  return Boolean(expected) && expected?.provider === provider && expected?.email === email;
}

export function finishUpgrade({ anonymousIdentityId, pendingAnonymousUpdate }: UpgradeValues): void {
  anonymousIdentityId.remove();
  pendingAnonymousUpdate.remove();
}
