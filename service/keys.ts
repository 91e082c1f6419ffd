import { createECDH } from 'node:crypto';

const CURVE = 'prime256v1';

/** What unlocks a patient's secured records. The private half never stays on the server. */
export interface KeyPair {
  privateKey: string;
  publicKey: string;
}

export function newKeyPair(): KeyPair {
  const pair = createECDH(CURVE);
  const publicKey = pair.generateKeys('hex');
  // The number has no leading zeros, the text must.
  return { privateKey: pair.getPrivateKey('hex').padStart(64, '0'), publicKey };
}

export function areKeysOfOnePair(privateKey: string, publicKey: string): boolean {
  try {
    const pair = createECDH(CURVE);
    pair.setPrivateKey(privateKey, 'hex');
    return pair.getPublicKey('hex') === publicKey;
  } catch {
    // Not a key at all.
    return false;
  }
}
