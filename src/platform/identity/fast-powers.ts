import * as client from 'amazon-cognito-identity-js';

// Speeds up the sign-in with a password: the client's own `modPow` would block a slow phone for a second.

interface ClientNumber {
  constructor: new (hex: string, radix: 16) => ClientNumber;
  toString(radix: 16): string;
  modPow(exponent: ClientNumber, modulus: ClientNumber, done: (error: null, result: ClientNumber) => void): void;
}

/** class that the client exports, but leaves out of its types */
const { AuthenticationHelper } = client as unknown as {
  AuthenticationHelper: new (pool: string) => { N: ClientNumber };
};

/** Gives access to the client's class of big numbers. The constructor of `AuthenticationHelper` calls `getLargeAValue`,
 *  which is slow and not needed here. */
class Probe extends AuthenticationHelper {
  getLargeAValue(): void {}
}

const numbers: ClientNumber = Object.getPrototypeOf(new Probe('').N);
numbers.modPow = function (exponent, modulus, done) {
  const result = power(native(this), native(exponent), native(modulus));
  done(null, new this.constructor(result.toString(16), 16));
};

function native(value: ClientNumber): bigint {
  const hex = value.toString(16);
  return hex.startsWith('-') ? -BigInt(`0x${hex.slice(1)}`) : BigInt(`0x${hex}`);
}

function power(base: bigint, exponent: bigint, modulus: bigint): bigint {
  let result = 1n;
  let factor = ((base % modulus) + modulus) % modulus;
  for (let rest = exponent; rest > 0n; rest >>= 1n) {
    if (rest & 1n) result = (result * factor) % modulus;
    factor = (factor * factor) % modulus;
  }
  return result;
}
