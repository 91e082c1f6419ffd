/** The user's private key could not be prepared. All cases share one `code`; `inner_code` tells them apart. */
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

/** The key table holds another record under this identity. */
export class AlreadyExistingDataError extends PrivateKeyError {
  constructor() {
    super('101', 'AlreadyExistingDataError');
  }
}

/** The key table and the server hold different public keys. */
export class DifferentPublicKeyError extends PrivateKeyError {
  constructor() {
    super('102', 'DifferentPublicKeyError');
  }
}

/** An anonymous user became an account, but nothing proves who signed in. */
export class MissingLoginTokenError extends PrivateKeyError {
  constructor() {
    super('103', 'MissingLoginTokenError');
  }
}

/** The server knows a public key, but its private key is nowhere. */
export class MissingPrivateKeyError extends PrivateKeyError {
  constructor(identityId: string) {
    super('104', `MissingPrivateKey for identity: ${identityId}`);
  }
}

/** An anonymous user became an account, but their record is gone. */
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
