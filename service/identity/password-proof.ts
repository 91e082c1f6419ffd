import { createHash, createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

// Sign-in without sending the password: SRP-6a with SHA-256 and the standard group of 3072 bits.
const PRIME = BigInt(
  `0x${[
    'FFFFFFFFFFFFFFFFC90FDAA22168C234C4C6628B80DC1CD129024E088A67CC74020BBEA63B139B22514A08798E3404DD',
    'EF9519B3CD3A431B302B0A6DF25F14374FE1356D6D51C245E485B576625E7EC6F44C42E9A637ED6B0BFF5CB6F406B7ED',
    'EE386BFB5A899FA5AE9F24117C4B1FE649286651ECE45B3DC2007CB8A163BF0598DA48361C55D39A69163FA8FD24CF5F',
    '83655D23DCA3AD961C62F356208552BB9ED529077096966D670C354E4ABC9804F1746C08CA18217C32905E462E36CE3B',
    'E39E772C180E86039B2783A2EC07A28FB5C55DF06F4C52C9DE2BCBF6955817183995497CEA956AE515D2261898FA0510',
    '15728E5A8AAAC42DAD33170D04507A33A85521ABDF1CBA64ECFB850458DBEF0A8AEA71575D060C7DB3970F85A6E1E4C7',
    'ABF5AE8CDB0933D71E8C94E04A25619DCEE3D2261AD2EE6BF12FFA06D98A0864D87602733EC86A64521F2B18177B200C',
    'BBE117577A615D6C770988C0BAD946E208E24FA074E5AB3143DB5BFCE0FD108E4B82D120A93AD2CAFFFFFFFFFFFFFFFF',
  ].join('')}`,
);
const GENERATOR = 2n;

/** Values that are stored instead of a password. They can check a proof, but don't reveal the password. */
export interface PasswordVerifier {
  salt: bigint;
  verifier: bigint;
}

/** Returns the verifier of a password. `realm` is `POOL_NAME` for a user's password, and the device group for the
 *  password of a remembered device. */
export function verifierOf(realm: string, name: string, password: string): PasswordVerifier {
  const salt = numberOf(randomBytes(16));
  const secret = numberOf(hash(bytesOf(salt), hash(`${realm}${name}:${password}`)));
  return { salt, verifier: power(GENERATOR, secret) };
}

/** One attempt of a client to prove that it knows the password. */
export class PasswordProof {
  readonly secretBlock = randomBytes(64).toString('base64');
  readonly serverValue: bigint;
  private readonly secret = numberOf(randomBytes(32));

  constructor(
    private readonly clientValue: bigint,
    private readonly verifier: bigint,
  ) {
    const multiplier = numberOf(hash(bytesOf(PRIME), bytesOf(GENERATOR)));
    this.serverValue = (multiplier * verifier + power(GENERATOR, this.secret)) % PRIME;
  }

  accepts(realm: string, name: string, timestamp: string, signature: string): boolean {
    const scramble = numberOf(hash(bytesOf(this.clientValue), bytesOf(this.serverValue)));
    const shared = power(this.clientValue * power(this.verifier, scramble), this.secret);
    const extracted = hmac(bytesOf(scramble), bytesOf(shared));
    const key = hmac(extracted, 'Caldera Derived Key\x01').subarray(0, 16);
    const expected = hmac(key, realm, name, Buffer.from(this.secretBlock, 'base64'), timestamp);
    const given = Buffer.from(signature, 'base64');
    return given.length === expected.length && timingSafeEqual(given, expected);
  }
}

function power(base: bigint, exponent: bigint): bigint {
  let result = 1n;
  let factor = base % PRIME;
  for (let rest = exponent; rest > 0n; rest >>= 1n) {
    if (rest & 1n) result = (result * factor) % PRIME;
    factor = (factor * factor) % PRIME;
  }
  return result;
}

export const numberOf = (bytes: Buffer) => BigInt(`0x${bytes.toString('hex')}`);

/** Returns a number as bytes. If the first byte would make the number look negative, a zero byte is put before it. */
function bytesOf(value: bigint): Buffer {
  const hex = value.toString(16);
  const even = hex.length % 2 ? `0${hex}` : hex;
  return Buffer.from(/^[89a-f]/.test(even) ? `00${even}` : even, 'hex');
}

function hash(...parts: (Buffer | string)[]): Buffer {
  const sum = createHash('sha256');
  for (const part of parts) sum.update(part);
  return sum.digest();
}

function hmac(key: Buffer, ...parts: (Buffer | string)[]): Buffer {
  const sum = createHmac('sha256', key);
  for (const part of parts) sum.update(part);
  return sum.digest();
}
