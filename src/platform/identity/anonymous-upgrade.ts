// A user without an account who gets one takes the private key along. The device remembers that until it is done.
export interface Account {
  provider?: string;
  email?: string;
}

/** One value on the device. */
export interface KeptValue<Value> {
  read(): Value | undefined;
  write(value: Value): void;
  remove(): void;
}

export interface UpgradeValues {
  /** the identity of this device's user without an account */
  anonymousIdentityId: KeptValue<string>;
  pendingAnonymousUpdate: KeptValue<Account>;
}

/** The next sign-in to this account moves the anonymous user's key to it. */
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
