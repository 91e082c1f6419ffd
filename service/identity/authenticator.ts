import { createHmac, randomBytes } from 'node:crypto';

// Time-based one-time codes (TOTP), as an authenticator app shows them. Tests use this as the patient's app.
const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';
const PERIOD = 30_000;

export const newSecret = (): string => [...randomBytes(32)].map((byte) => ALPHABET[byte & 31]).join('');

export function authenticatorCode(secret: string, time = Date.now()): string {
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt(Math.floor(time / PERIOD)));
  const sum = createHmac('sha1', decode(secret)).update(counter).digest();
  const number = sum.readUInt32BE(sum.at(-1)! & 15) & 0x7fffffff;
  return String(number % 1_000_000).padStart(6, '0');
}

/** Returns whether a code is valid now. Because of clock skew and slow typing, the previous and the next code are valid
 *  as well. */
export function isCurrentCode(secret: string, code: string): boolean {
  return [-PERIOD, 0, PERIOD].some((shift) => authenticatorCode(secret, Date.now() + shift) === code);
}

function decode(secret: string): Buffer {
  const bits = [...secret].map((letter) => ALPHABET.indexOf(letter).toString(2).padStart(5, '0')).join('');
  return Buffer.from(bits.match(/.{8}/g)!.map((byte) => Number.parseInt(byte, 2)));
}
