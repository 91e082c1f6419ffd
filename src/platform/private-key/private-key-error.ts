/** Base of all errors in preparing the user's private key. They share one `code`, and `inner_code` tells them apart. */
class PrivateKeyError extends Error {
  readonly code = 'privatekey_error';
  override readonly name = 'PrivateKeyError';

  constructor(
    readonly inner_code = '',
    message?: string,
  ) {
    super(message);
  }
}

/** The key table already has a record for the user's identity. That record isn't replaced, because the private key in
 *  it would be lost. */
export class AlreadyExistingDataError extends PrivateKeyError {
  constructor() {
    super('101', 'AlreadyExistingDataError');
  }
}

/** The user's stored key pair doesn't match the public key that the server has. */
export class DifferentPublicKeyError extends PrivateKeyError {
  constructor() {
    super('102', 'DifferentPublicKeyError');
  }
}

/** An anonymous user got an account, but the token of their sign-in is missing. Without the token, the user's private
 *  key can't be moved to the account. */
export class MissingLoginTokenError extends PrivateKeyError {
  constructor() {
    super('103', 'MissingLoginTokenError');
  }
}

/** The server knows the user's public key, but the private key that belongs to it can't be found. */
export class MissingPrivateKeyError extends PrivateKeyError {
  constructor(identityId: string) {
    super('104', `MissingPrivateKey for identity: ${identityId}`);
  }
}

/** An anonymous user has registered, but the private key that they had before can't be found. */
export class AnonymousDataMissingError extends PrivateKeyError {
  constructor() {
    super('105');
  }
}

/** The identity pool refused the token of the sign-in. */
export class InvalidTokenError extends PrivateKeyError {
  constructor() {
    super('invalid_token');
  }
}
