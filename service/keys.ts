import { createECDH } from 'node:crypto';

const CURVE = 'prime256v1';

/** Key pair that protects a patient's secured records. The service stores only the public key. */
export interface KeyPair {
  privateKey: string;
  publicKey: string;
}

export function newKeyPair(): KeyPair {
  const pair = createECDH(CURVE);
  const publicKey = pair.generateKeys('hex');
  // The private key is exported without leading zeros, but the text must always have 64 digits.
  return { privateKey: pair.getPrivateKey('hex').padStart(64, '0'), publicKey };
}

export function areKeysOfOnePair(privateKey: string, publicKey: string): boolean {
  try {
    const pair = createECDH(CURVE);
    pair.setPrivateKey(privateKey, 'hex');
    return pair.getPublicKey('hex') === publicKey;
  } catch {
    // `privateKey` is no valid key.
    return false;
  }
}
