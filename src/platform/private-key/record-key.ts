import { openDB } from 'idb';
import { createNativeShell, type SecureStorage } from '../native-shell';

const ALGORITHM = 'AES-GCM';
const USAGES: KeyUsage[] = ['encrypt', 'decrypt'];
const TEXT_KEY = 'recordKey';

/** Returns the key with which this device encrypts the private-key record. */
export async function deviceKey(): Promise<CryptoKey> {
  const storage = await phoneStorage();
  return storage ? phoneKey(storage).catch(browserKey) : browserKey();
}

async function phoneStorage(): Promise<SecureStorage | undefined> {
  const shell = createNativeShell();
  if (!shell.isPresent) return undefined;
  await new Promise<void>((resolve) => shell.onReady(resolve));
  // A phone without a screen lock has no protected storage, so the browser's database is used.
  return shell.openSecureStorage().catch(() => undefined);
}

async function phoneKey(storage: SecureStorage): Promise<CryptoKey> {
  let text = await storage.read(TEXT_KEY);
  if (!text) {
    text = newTextKey();
    await storage.write(TEXT_KEY, text);
  }
  return fromText(text);
}

async function browserKey(): Promise<CryptoKey> {
  try {
    return await keptKey();
  } catch {
    // Private windows of some browsers can't store keys. The fallback key lasts as long as the tab.
    return tabKey();
  }
}

/** Returns a key from the browser's database. It can't be exported, so no script can read it, not even ours. */
async function keptKey(): Promise<CryptoKey> {
  const database = await openDB('private-key', 1, { upgrade: (created) => void created.createObjectStore('keys') });
  try {
    const kept: CryptoKey | undefined = await database.get('keys', 'record');
    if (kept) return kept;
    const fresh = await crypto.subtle.generateKey({ name: ALGORITHM, length: 256 }, false, USAGES);
    const { store, done } = database.transaction('keys', 'readwrite');
    // Another tab may have stored its key meanwhile. That key is then used.
    const earlier: CryptoKey | undefined = await store.get('record');
    if (!earlier) await store.put(fresh, 'record');
    await done;
    return earlier ?? fresh;
  } finally {
    database.close();
  }
}

function tabKey(): Promise<CryptoKey> {
  let text = sessionStorage.getItem(TEXT_KEY);
  if (!text) {
    text = newTextKey();
    sessionStorage.setItem(TEXT_KEY, text);
  }
  return fromText(text);
}

const newTextKey = () => toText(crypto.getRandomValues(new Uint8Array(32)));
const fromText = (text: string) => crypto.subtle.importKey('raw', toBytes(text), ALGORITHM, false, USAGES);

/** Encrypts a text. Only `unseal` with the same key can read the result. */
export async function seal(text: string, key: CryptoKey): Promise<string> {
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const sealed = await crypto.subtle.encrypt({ name: ALGORITHM, iv }, key, new TextEncoder().encode(text));
  return toText(new Uint8Array([...iv, ...new Uint8Array(sealed)]));
}

export async function unseal(text: string, key: CryptoKey): Promise<string> {
  const bytes = toBytes(text);
  const opened = await crypto.subtle.decrypt({ name: ALGORITHM, iv: bytes.slice(0, 12) }, key, bytes.slice(12));
  return new TextDecoder().decode(opened);
}

const toText = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes));
const toBytes = (text: string) => Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
