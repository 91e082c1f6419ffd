import type { MfaHelper } from '../../platform/identity/mfa-helper';
import type { CodeRequired } from '../../platform/identity/password-sign-in';
import { stored } from '../../shell/storage/keys';
import type { Step } from '../../toolkit';
import type { SignInServices } from '../services';
import { askForCode } from './ask-for-code';
import { MfaLoginViewModel } from './login/mfa-login-view-model';
import { takeSetupRequest } from './setup-request';

interface Credentials {
  email: string;
  password: string;
}

/** Changes the second factors of an account, as the settings of the home page ask. Each change needs a sign-in of its
 *  own to the identity service. */
export class MfaController {
  /** asks for nothing when the page was opened for something else */
  readonly setup = takeSetupRequest();

  constructor(private readonly services: SignInServices) {}

  getMfaLoginViewModel(): MfaLoginViewModel {
    const viewModel = new MfaLoginViewModel(this.services, this.setup);
    viewModel.bind('next', (credentials) => viewModel.submit(() => this.#signIn(credentials)));
    return viewModel;
  }

  async #signIn(credentials: Credentials): Promise<Step> {
    const mfaHelper = await this.services.identity.loadMfaHelper();
    const answer = await mfaHelper.authenticateUser(credentials.email, credentials.password);
    // The home page opens the settings again.
    stored.fromMfa.write(true);
    if (answer.success) return () => this.#carryOut(mfaHelper);
    return () => this.#askForCode(answer, credentials, mfaHelper);
  }

  #askForCode(required: CodeRequired, { email, password }: Credentials, mfaHelper: MfaHelper): Promise<void> {
    const question = {
      required,
      answer: (code: string) => mfaHelper.sendMfaCode(code, required.mfaType),
      askAgain: () => mfaHelper.authenticateUser(email, password),
      rememberDevice: () => this.#rememberDevice(mfaHelper),
      next: () => this.#carryOut(mfaHelper),
    };
    return askForCode(question, this.services);
  }

  async #carryOut(mfaHelper: MfaHelper): Promise<unknown> {
    const { mfaMethod, shouldRevokeDevices } = this.setup;
    if (shouldRevokeDevices || !mfaMethod) return this.#revokeDevices(mfaHelper);
    const { setupControllers } = await import('./setup-controllers');
    const controller = new setupControllers[mfaMethod.mfaType](this.services, mfaHelper);
    return mfaMethod.isChecked ? controller.enableMfa() : controller.disableMfa();
  }

  async #revokeDevices(mfaHelper: MfaHelper): Promise<void> {
    let forgotten: string[];
    do forgotten = await mfaHelper.revokeDevices();
    while (forgotten.length === mfaHelper.devicesAtOnce);
    await this.#tellDevices(false);
    await this.services.handOver.redirectToHome();
  }

  async #rememberDevice(mfaHelper: MfaHelper): Promise<void> {
    // It would be forgotten at once.
    if (this.setup.shouldRevokeDevices) return;
    await mfaHelper.rememberDevice();
    await this.#tellDevices(true);
  }

  async #tellDevices(areRemembered: boolean): Promise<void> {
    await this.services.server.sendRequest('updateDevices', 'POST', { devices: areRemembered });
  }
}
