/*
 * Runs a sign-in as a chain of challenges, each kept under a random session id until it is
 * answered correctly. `begin` either trades a refresh token for new tokens or opens a password
 * challenge. `answer` finds the stored step and runs its handler, which returns the next challenge
 * or the final tokens. Accounts, codes and tokens live in the `IdentityStore`, but open steps live
 * in the memory of one `SignIn` object, so the same instance must serve the whole chain.
 */
import { randomUUID } from 'node:crypto';
import { isCurrentCode } from './authenticator';
import { type IdentityStore, POOL_NAME, type PoolUser } from './identity-store';
import { PasswordProof, type PasswordVerifier } from './password-proof';
import { ServiceError } from './service-error';

type Values = Record<string, string>;

interface Step {
  name: string;
  user: PoolUser;
  /** key of the device, if the user has signed in on it before; always empty in the first step */
  deviceKey: string;
  /**
   * Set only in the two steps that verify a proof. It holds the server's random secret for this
   * attempt, so the answer must be checked with the same object that produced `SRP_B`.
   */
  proof?: PasswordProof;
}

interface Answer {
  ChallengeName: string;
  ChallengeResponses: Values;
  Session: string;
}

const DEVICE_GROUP = 'local-devices';

/** Sign-in in several steps: first the password, then the remembered device or the second factor. */
export class SignIn {
  private readonly steps = new Map<string, Step>();

  constructor(private readonly store: IdentityStore) {}

  begin({ AuthFlow, AuthParameters: values }: { AuthFlow: string; AuthParameters: Values }) {
    if (AuthFlow === 'REFRESH_TOKEN_AUTH') {
      const user = this.store.userOfToken(values.REFRESH_TOKEN!);
      if (!user) throw new ServiceError('NotAuthorizedException', 'Refresh Token has been revoked');
      // The result has no new refresh token, so the client goes on using the one that it sent.
      return { AuthenticationResult: this.accessTokens(user) };
    }
    if (AuthFlow !== 'USER_SRP_AUTH') throw new ServiceError('InvalidParameterException', `No flow ${AuthFlow}`);
    const user = this.store.user(values.USERNAME!);
    return this.askForPassword(
      { name: 'PASSWORD_VERIFIER', user, deviceKey: '' },
      user.username,
      user.password,
      values.SRP_A!,
    );
  }

  answer({ ChallengeName, ChallengeResponses: values, Session }: Answer) {
    const step = this.steps.get(Session);
    // A session accepts only the challenge that it was opened for, so a client can't jump to a
    // later step by naming another challenge.
    if (step?.name !== ChallengeName) {
      throw new ServiceError('NotAuthorizedException', 'Invalid session for the user.');
    }
    const reply = this.answers[step.name]!(step, values);
    // The step is deleted only after a correct answer. A wrong one throws above, so the user can enter the code again.
    this.steps.delete(Session);
    return reply;
  }

  private readonly answers: Record<string, (step: Step, values: Values) => object> = {
    PASSWORD_VERIFIER: (step, values) => {
      checkProof(step, POOL_NAME, step.user.username, values);
      // Checked after the proof, so that only somebody who knows the password gets this error.
      if (!step.user.isConfirmed) throw new ServiceError('UserNotConfirmedException', 'User is not confirmed.');
      return this.afterPassword(step.user, values.DEVICE_KEY);
    },
    // Checks nothing yet. It starts a second exchange, in which the device key stands for the user
    // name and the device's verifier for the password's. The check follows in
    // `DEVICE_PASSWORD_VERIFIER`.
    DEVICE_SRP_AUTH: ({ user, deviceKey }, values) => {
      const next = { name: 'DEVICE_PASSWORD_VERIFIER', user, deviceKey };
      return this.askForPassword(next, deviceKey, user.devices.get(deviceKey)!, values.SRP_A!);
    },
    DEVICE_PASSWORD_VERIFIER: (step, values) => {
      checkProof(step, DEVICE_GROUP, step.deviceKey, values);
      return this.finish(step);
    },
    SMS_MFA: (step, values) => {
      // The store keeps one code per user and purpose, so starting a second sign-in makes the code
      // of the first one useless.
      this.store.useCode(step.user, 'sign-in', values.SMS_MFA_CODE!);
      return this.finish(step);
    },
    SOFTWARE_TOKEN_MFA: (step, values) => {
      if (!isCurrentCode(step.user.authenticator!.secret, values.SOFTWARE_TOKEN_MFA_CODE!)) {
        throw new ServiceError('CodeMismatchException', 'Invalid code received for user');
      }
      return this.finish(step);
    },
  };

  private afterPassword(user: PoolUser, deviceKey = '') {
    const device = user.devices.get(deviceKey);
    if (deviceKey && !device) throw new ServiceError('ResourceNotFoundException', 'Device does not exist.');
    // The proof of a remembered device replaces the second factor. A device that is known but not
    // remembered goes on to the factors below.
    if (device?.isRemembered) return this.ask({ name: 'DEVICE_SRP_AUTH', user, deviceKey });
    const [factor] = user.secondFactors;
    if (!factor) return this.finish({ user, deviceKey });
    if (factor === 'SOFTWARE_TOKEN_MFA') return this.ask({ name: factor, user, deviceKey });
    this.store.sendCode(user, 'sign-in', 'phone_number');
    // Hides each digit that is directly followed by four more: `+15550001234` becomes
    // `+*******1234`.
    const masked = user.attributes.phone_number!.replace(/\d(?=\d{4})/g, '*');
    return this.ask({ name: factor, user, deviceKey }, { CODE_DELIVERY_DESTINATION: masked });
  }

  private askForPassword(step: Step, name: string, kept: PasswordVerifier, clientValue: string) {
    // The client's value arrives as hexadecimal digits without a prefix. Salt and server value go
    // back in the same form.
    const proof = new PasswordProof(BigInt(`0x${clientValue}`), kept.verifier);
    return this.ask(
      { ...step, proof },
      {
        USER_ID_FOR_SRP: name,
        SALT: kept.salt.toString(16),
        SRP_B: proof.serverValue.toString(16),
        SECRET_BLOCK: proof.secretBlock,
      },
    );
  }

  private ask(step: Step, ChallengeParameters: Values = {}) {
    const Session = randomUUID();
    this.steps.set(Session, step);
    return { ChallengeName: step.name, Session, ChallengeParameters };
  }

  /**
   * Offers a new device key only if the client named none. The client must register that key with
   * `ConfirmDevice` before it sends it at a sign-in, because `afterPassword` refuses unknown keys.
   */
  private finish({ user, deviceKey }: Pick<Step, 'user' | 'deviceKey'>) {
    const device = { DeviceKey: `local_${randomUUID()}`, DeviceGroupKey: DEVICE_GROUP };
    const RefreshToken = this.store.issueToken(user, 'refresh');
    return {
      AuthenticationResult: {
        ...this.accessTokens(user),
        RefreshToken,
        NewDeviceMetadata: deviceKey ? undefined : device,
      },
    };
  }

  private accessTokens(user: PoolUser) {
    return { IdToken: this.store.issueToken(user, 'id'), AccessToken: this.store.issueToken(user, 'access') };
  }
}

/**
 * `realm` and `name` must equal those that were hashed into the verifier, or even the right
 * password fails.
 */
function checkProof({ proof }: Step, realm: string, name: string, values: Values): void {
  if (!proof!.accepts(realm, name, values.TIMESTAMP!, values.PASSWORD_CLAIM_SIGNATURE!)) {
    throw new ServiceError('NotAuthorizedException', 'Incorrect username or password.');
  }
}
