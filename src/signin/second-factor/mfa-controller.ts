import type { MfaHelper } from '../../platform/identity/mfa-helper';
import type { CodeRequired } from '../../platform/identity/password-sign-in';
import { stored } from '../../shell/storage/keys';
import type { Step } from '../../toolkit';
import type { SignInServices } from '../services';
import { SignInError } from '../sign-in-error';
import { LoginViews } from '../views/login-views';
import { askForCode } from './ask-for-code';
import { forgetStep, type KeptStep, keepStep, readStep } from './kept-step';
import { MfaLoginViewModel } from './login/mfa-login-view-model';
import type { MfaSetupController } from './setup-controller';
import { type MfaSetupRequest, takeSetupRequest } from './setup-request';

export interface Credentials {
  email: string;
  password: string;
}

/** Changes the second factors of an account, as the settings of the home page ask. Each change needs a sign-in of its
 *  own to the identity service. */
export class MfaController {
  /** asks for nothing when the page was opened for something else */
  readonly setup = findSetup();
  /** there once somebody signs in */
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

  /** The home page opens the settings again. */
  prepareLocalStorage(): void {
    stored.fromMfa.write(true);
  }

  async askForCode(required: CodeRequired, { email, password }: Credentials): Promise<void> {
    const mfaHelper = await this.#loadHelper();
    const keep = () => keepStep({ ...mfaHelper.suspend(), required, setup: this.setup });
    keep();
    const question = {
      required,
      async answer(code: string) {
        await mfaHelper.sendMfaCode(code, required.mfaType);
        forgetStep();
      },
      askAgain: async () => {
        // The page was closed since, and keeps no passwords.
        if (!password) {
          await this.services.navigation.open(LoginViews.mfaLoginView);
          throw new SignInError('mfa_login_cancel');
        }
        await mfaHelper.authenticateUser(email, password);
        keep();
      },
      onBack: forgetStep,
      rememberDevice: () => this.#rememberDevice(),
      next: () => this.#carryOut(),
    };
    return askForCode(question, this.services);
  }

  /** Shows the step again at which the page was closed. */
  async resume(step: KeptStep): Promise<void> {
    (await this.#loadHelper()).resume(step);
    if (step.required) return this.askForCode(step.required, { email: step.email, password: '' });
    (await this.#createSetup())?.resume(step);
  }

  /** Turns the factor on or off that the settings named. */
  async continueMfaSetup(): Promise<Step | undefined> {
    const controller = await this.#createSetup();
    return this.setup.mfaMethod?.isChecked ? controller?.enableMfa() : controller?.disableMfa();
  }

  /** All devices that skip the code are forgotten, however many there are. */
  async revokeDevices(): Promise<void> {
    const mfaHelper = await this.#loadHelper();
    let forgotten: string[];
    do forgotten = await mfaHelper.revokeDevices();
    while (forgotten.length === mfaHelper.devicesAtOnce);
    await this.updateProfile(false);
    await this.services.handOver.redirectToHome();
  }

  /** Tells the service whether the account has devices that skip the code. */
  async updateProfile(devices: boolean): Promise<void> {
    await this.services.server.sendRequest('updateDevices', 'POST', { devices });
  }

  async #createSetup(): Promise<MfaSetupController | undefined> {
    const { mfaMethod } = this.setup;
    if (!mfaMethod) return undefined;
    const [mfaHelper, { setupControllers }] = await Promise.all([this.#loadHelper(), import('./setup-controllers')]);
    return new setupControllers[mfaMethod.mfaType](this.services, mfaHelper);
  }

  async #loadHelper(): Promise<MfaHelper> {
    this.mfaHelper = await this.services.identity.loadMfaHelper();
    return this.mfaHelper;
  }

  #carryOut(): Promise<unknown> {
    return this.setup.shouldRevokeDevices ? this.revokeDevices() : this.continueMfaSetup();
  }

  async #rememberDevice(): Promise<void> {
    // It would be forgotten at once.
    if (this.setup.shouldRevokeDevices) return;
    await (await this.#loadHelper()).rememberDevice();
    await this.updateProfile(true);
  }
}

/** What the settings ask for now, else what they had asked for when the page was closed. */
function findSetup(): MfaSetupRequest {
  const request = takeSetupRequest();
  if (!request.mfaMethod && !request.shouldRevokeDevices) return readStep()?.setup ?? request;
  forgetStep();
  return request;
}
