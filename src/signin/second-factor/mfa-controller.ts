import type { MfaHelper } from '../../platform/identity/mfa-helper';
import type { CodeRequired } from '../../platform/identity/password-sign-in';
import { stored } from '../../shell/storage/keys';
import type { Step } from '../../toolkit';
import type { SignInServices } from '../services';
import { askForCode } from './ask-for-code';
import { MfaLoginViewModel } from './login/mfa-login-view-model';
import { takeSetupRequest } from './setup-request';

export interface Credentials {
  email: string;
  password: string;
}

/** Changes the second factors of an account, as requested in the settings on the home page. The user has to sign in to
 *  the identity service again for each change. */
export class MfaController {
  /** request from the two-factor settings; empty if the page was opened for another reason */
  readonly setup = takeSetupRequest();
  /** helper for the second factors of the signed-in user; undefined before the sign-in */
  mfaHelper?: MfaHelper;

  constructor(private readonly services: SignInServices) {}

  getMfaLoginViewModel(): MfaLoginViewModel {
    const viewModel = new MfaLoginViewModel(this.services, this.setup);
    viewModel.bind('next', (credentials) => viewModel.submit(() => this.signIn(credentials)));
    return viewModel;
  }

  async signIn({ email, password }: Credentials): Promise<Step> {
    const mfaHelper = await this.#loadHelper();
    const answer = await mfaHelper.authenticateUser(email, password);
    this.prepareLocalStorage();
    if (answer.success) return () => this.#carryOut();
    return () => this.askForCode(answer, { email, password });
  }

  /** Stores that the home page should open its two-factor settings again. */
  prepareLocalStorage(): void {
    stored.fromMfa.write(true);
  }

  async askForCode(required: CodeRequired, { email, password }: Credentials): Promise<void> {
    const mfaHelper = await this.#loadHelper();
    const question = {
      required,
      answer: (code: string) => mfaHelper.sendMfaCode(code, required.mfaType),
      askAgain: () => mfaHelper.authenticateUser(email, password),
      rememberDevice: () => this.#rememberDevice(),
      next: () => this.#carryOut(),
    };
    return askForCode(question, this.services);
  }

  /** Turns the requested second factor on or off. */
  async continueMfaSetup(): Promise<Step | undefined> {
    const { mfaMethod } = this.setup;
    if (!mfaMethod) return undefined;
    const [mfaHelper, { setupControllers }] = await Promise.all([this.#loadHelper(), import('./setup-controllers')]);
    const controller = new setupControllers[mfaMethod.mfaType](this.services, mfaHelper);
    return mfaMethod.isChecked ? controller.enableMfa() : controller.disableMfa();
  }

  /** Makes the identity service forget all remembered devices, then opens the home page. One call forgets only a part
   *  of a long list, so it is repeated. */
  async revokeDevices(): Promise<void> {
    const mfaHelper = await this.#loadHelper();
    let forgotten: string[];
    do forgotten = await mfaHelper.revokeDevices();
    while (forgotten.length === mfaHelper.devicesAtOnce);
    await this.updateProfile(false);
    await this.services.handOver.redirectToHome();
  }

  /** Tells the service whether the account has remembered devices, which need no code. */
  async updateProfile(devices: boolean): Promise<void> {
    await this.services.server.sendRequest('updateDevices', 'POST', { devices });
  }

  async #loadHelper(): Promise<MfaHelper> {
    this.mfaHelper = await this.services.identity.loadMfaHelper();
    return this.mfaHelper;
  }

  #carryOut(): Promise<unknown> {
    return this.setup.shouldRevokeDevices ? this.revokeDevices() : this.continueMfaSetup();
  }

  async #rememberDevice(): Promise<void> {
    // All remembered devices are about to be forgotten, so remembering this one would be useless.
    if (this.setup.shouldRevokeDevices) return;
    await (await this.#loadHelper()).rememberDevice();
    await this.updateProfile(true);
  }
}
