/*
 * Maps the account operations that a client calls by name to changes in the `IdentityStore`.
 * Sign-up, password reset and attribute checks work in pairs: one operation sends a code for a
 * purpose, and a later one uses it up under the same purpose before it changes the account.
 * Operations for a signed-in user first resolve the access token to the stored user object and
 * then change that object directly. The second factors and devices that are set here decide which
 * challenges `SignIn` asks for later.
 */
import { isCurrentCode, newSecret } from './authenticator';
import type { IdentityStore, PoolUser, SecondFactor } from './identity-store';
import { numberOf } from './password-proof';
import { ServiceError } from './service-error';
import { SignIn } from './sign-in';

interface Attribute {
  Name: string;
  Value: string;
}

interface Preference {
  Enabled: boolean;
  PreferredMfa: boolean;
}

interface Signed {
  AccessToken: string;
}

/** Operations of the hosted identity service for user accounts, as far as the application uses them. */
export function userPool(store: IdentityStore) {
  // Shared by all requests, because it remembers the open steps between them. Its methods are
  // bound below, since the router takes an operation out of the object and calls it on its own.
  const signIn = new SignIn(store);

  // The store no longer finds a token once its user was removed, even if a new account has the
  // same user name. Such requests end here.
  const signedIn = ({ AccessToken }: Signed): PoolUser => {
    const user = store.userOfToken(AccessToken);
    if (!user) throw new ServiceError('NotAuthorizedException', 'Access Token has been revoked');
    return user;
  };

  return {
    InitiateAuth: signIn.begin.bind(signIn),
    RespondToAuthChallenge: signIn.answer.bind(signIn),

    SignUp(request: { Username: string; Password: string; UserAttributes: Attribute[] }) {
      const attributes = toRecord(request.UserAttributes);
      const user = store.createUser({
        username: request.Username,
        email: attributes.email ?? request.Username,
        password: request.Password,
      });
      // `createUser` has set only the e-mail address. This adds the other attributes from the
      // form, such as a telephone number.
      Object.assign(user.attributes, attributes);
      store.sendCode(user, 'sign-up');
      return { UserConfirmed: false, UserSub: user.sub };
    },
    ResendConfirmationCode({ Username }: { Username: string }) {
      // Replaces the code from `SignUp`, which has the same purpose, so only the newest code
      // confirms the account.
      store.sendCode(store.user(Username), 'sign-up');
      return { CodeDeliveryDetails: { AttributeName: 'email', DeliveryMedium: 'EMAIL' } };
    },
    ConfirmSignUp({ Username, ConfirmationCode }: { Username: string; ConfirmationCode: string }) {
      // Throws on a wrong code, so the account is confirmed only after a match.
      store.useCode(store.user(Username), 'sign-up', ConfirmationCode);
      store.confirm(Username);
      return {};
    },

    ForgotPassword({ Username }: { Username: string }) {
      store.sendCode(store.user(Username), 'password');
      return { CodeDeliveryDetails: { AttributeName: 'email', DeliveryMedium: 'EMAIL' } };
    },
    ConfirmForgotPassword(request: { Username: string; ConfirmationCode: string; Password: string }) {
      store.useCode(store.user(request.Username), 'password', request.ConfirmationCode);
      store.setPassword(request.Username, request.Password);
      return {};
    },

    GetUser(request: Signed) {
      const { username, attributes, secondFactors } = signedIn(request);
      return {
        Username: username,
        UserAttributes: Object.entries(attributes).map(([Name, Value]) => ({ Name, Value })),
        PreferredMfaSetting: secondFactors[0],
        UserMFASettingList: secondFactors,
      };
    },
    UpdateUserAttributes(request: Signed & { UserAttributes: Attribute[] }) {
      const user = signedIn(request);
      const changed = toRecord(request.UserAttributes);
      // Must come before the code is sent, because `sendCode` reads the number from the
      // attributes. Otherwise the code would go to the old telephone number.
      Object.assign(user.attributes, changed);
      if (changed.phone_number) {
        user.attributes.phone_number_verified = 'false';
        store.sendCode(user, 'phone_number', 'phone_number');
      }
      return {};
    },
    GetUserAttributeVerificationCode(request: Signed & { AttributeName: string }) {
      // The attribute's name is both the purpose of the code and the place where the address is
      // found. `VerifyUserAttribute` therefore has to get the same name.
      store.sendCode(signedIn(request), request.AttributeName, request.AttributeName);
      return {};
    },
    VerifyUserAttribute(request: Signed & { AttributeName: string; Code: string }) {
      const user = signedIn(request);
      store.useCode(user, request.AttributeName, request.Code);
      // For `phone_number` this sets `phone_number_verified`, the flag that `UpdateUserAttributes`
      // resets when it receives a number.
      user.attributes[`${request.AttributeName}_verified`] = 'true';
      return {};
    },

    // Each call replaces the secret, so codes from an app that was set up with an earlier one stop
    // working.
    AssociateSoftwareToken(request: Signed) {
      const authenticator = { secret: newSecret(), isVerified: false };
      signedIn(request).authenticator = authenticator;
      return { SecretCode: authenticator.secret };
    },
    VerifySoftwareToken(request: Signed & { UserCode: string }) {
      const { authenticator } = signedIn(request);
      if (!authenticator || !isCurrentCode(authenticator.secret, request.UserCode)) {
        throw new ServiceError('EnableSoftwareTokenMFAException', 'Code mismatch');
      }
      // This doesn't turn the factor on. It only allows `SetUserMFAPreference` to do so.
      authenticator.isVerified = true;
      return { Status: 'SUCCESS' };
    },
    SetUserMFAPreference(request: Signed & { SMSMfaSettings?: Preference; SoftwareTokenMfaSettings?: Preference }) {
      const user = signedIn(request);
      setFactor(user, 'SMS_MFA', Boolean(user.attributes.phone_number), request.SMSMfaSettings);
      const hasAuthenticator = Boolean(user.authenticator?.isVerified);
      // Runs after the SMS factor, so if a request prefers both, the authenticator ends up first
      // and is the one asked for at sign-in.
      setFactor(user, 'SOFTWARE_TOKEN_MFA', hasAuthenticator, request.SoftwareTokenMfaSettings);
      return {};
    },

    ConfirmDevice(
      request: Signed & {
        DeviceKey: string;
        DeviceSecretVerifierConfig: { Salt: string; PasswordVerifier: string };
      },
    ) {
      const { Salt, PasswordVerifier } = request.DeviceSecretVerifierConfig;
      // Both values arrive as base64 and become numbers, the form in which a `PasswordVerifier` is
      // kept. That way, `PasswordProof` can check a device just like a password.
      const [salt, verifier] = [Salt, PasswordVerifier].map((text) => numberOf(Buffer.from(text, 'base64')));
      // The device doesn't replace the second factor until `UpdateDeviceStatus` marks it as
      // remembered.
      signedIn(request).devices.set(request.DeviceKey, { salt: salt!, verifier: verifier!, isRemembered: false });
      return { UserConfirmationNecessary: true };
    },
    UpdateDeviceStatus(request: Signed & { DeviceKey: string; DeviceRememberedStatus: string }) {
      const device = signedIn(request).devices.get(request.DeviceKey);
      if (!device) throw new ServiceError('ResourceNotFoundException', 'Device does not exist.');
      // Any status other than `remembered` turns the mark off, but the device stays registered.
      device.isRemembered = request.DeviceRememberedStatus === 'remembered';
      return {};
    },
    ListDevices(request: Signed & { Limit: number }) {
      // Keys come in the order in which the devices were first confirmed, so a limit of 2 returns
      // the two oldest.
      const keys = [...signedIn(request).devices.keys()].slice(0, request.Limit);
      return { Devices: keys.map((DeviceKey) => ({ DeviceKey })) };
    },
    ForgetDevice(request: Signed & { DeviceKey: string }) {
      // An unknown key is no error here. A later sign-in that still sends the forgotten key is
      // refused, though.
      signedIn(request).devices.delete(request.DeviceKey);
      return {};
    },
  };
}

/**
 * Keeps `secondFactors` free of duplicates and in order of preference, because sign-in uses the
 * first entry only. A missing preference leaves the factor as it is, and turning a factor off is
 * possible even if it isn't ready.
 */
function setFactor(user: PoolUser, factor: SecondFactor, isReady: boolean, preference?: Preference): void {
  if (!preference) return;
  if (preference.Enabled && !isReady) {
    throw new ServiceError('InvalidParameterException', `User can't turn on ${factor} yet`);
  }
  // The factor is taken out before it is put back, so its position can change. With `SMS_MFA`
  // turned on, adding `SOFTWARE_TOKEN_MFA` puts it first if it is preferred, and second if not.
  const others = user.secondFactors.filter((other) => other !== factor);
  if (!preference.Enabled) user.secondFactors = others;
  else user.secondFactors = preference.PreferredMfa ? [factor, ...others] : [...others, factor];
}

/**
 * If a name occurs twice, the last value wins.
 */
const toRecord = (attributes: Attribute[]): Record<string, string> =>
  Object.fromEntries(attributes.map(({ Name, Value }) => [Name, Value]));
