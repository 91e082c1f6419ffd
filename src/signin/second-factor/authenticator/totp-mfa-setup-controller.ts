/*
 * Leads the user through the key view, the code view and the done view to add an authenticator
 * app, or removes the app without showing a view. `enableMfa` and `disableMfa` make the first
 * requests and resolve with a function that does what comes next. The factor is switched on from
 * the code view, after the entered code was verified.
 */
import type { MfaHelper } from '../../../platform/identity/mfa-helper';
import type { Step } from '../../../toolkit';
import type { SignInServices } from '../../services';
import { MfaCodeViewModel } from '../code/mfa-code-view-model';
import type { EnteredCode } from '../code-step';
import { MfaDoneViewModel } from '../done/mfa-done-view-model';
import { resumable } from '../resumable';
import type { MfaSetupController } from '../setup-controller';
import { doneView, enterKeyView, keyView } from '../views';
import { MfaAuthenticatorKeyViewModel } from './mfa-authenticator-key-view-model';

/** Turns the second factor by authenticator app on or off. */
export class TotpMfaSetupController implements MfaSetupController {
  constructor(
    private readonly services: SignInServices,
    private readonly mfaHelper: MfaHelper,
  ) {}

  async enableMfa(): Promise<Step> {
    await this.mfaHelper.enableSoftwareTokenMfa();
    return () => this.gotoCopySecretView();
  }

  async disableMfa(): Promise<Step> {
    // The identity service comes first. If this call fails, the server isn't told that the factor
    // is off.
    await this.mfaHelper.disableSoftwareTokenMfa();
    await this.updateProfile({ isChecked: false });
    return () => this.services.handOver.redirectToHome();
  }

  async updateProfile(change: { isChecked: boolean; shouldRememberDevice?: boolean }): Promise<void> {
    await this.services.server.sendRequest('updateMfaStatus', 'POST', { type: 'softwareTokenMfa', ...change });
  }

  gotoCopySecretView(): void {
    const { handOver, navigation } = this.services;
    const { mfaHelper } = this;
    const viewModel = new MfaAuthenticatorKeyViewModel(
      this.services,
      mfaHelper.getUserEmail(),
      mfaHelper.getSecretCode(),
    );
    viewModel.bind('next', () => this.gotoEnterKeyView());
    viewModel.bind('back', () => void handOver.redirectToHome());
    navigation.navigate({ view: keyView, viewModel });
  }

  gotoEnterKeyView(): void {
    const { mfaHelper } = this;
    const viewModel = new MfaCodeViewModel(this.services);
    // Built once per view, outside the handler, so that progress survives a failed attempt. If
    // `setSoftwareTokenMfa` fails, the next submit starts there and doesn't verify a code again,
    // which matters because each code works only once. If the device shouldn't be remembered, that
    // part just yields false and counts as done.
    const verifyAndEnable = resumable<EnteredCode>(
      [
        ({ key }) => mfaHelper.verifyToken(key),
        () => mfaHelper.setSoftwareTokenMfa(true),
        ({ shouldRememberDevice }) => shouldRememberDevice && mfaHelper.rememberDevice(),
        ({ shouldRememberDevice }) => this.updateProfile({ isChecked: true, shouldRememberDevice }),
      ],
      () => this.gotoDone(viewModel.shouldRememberDevice),
    );
    viewModel.bind('next', (code) => viewModel.submit(() => verifyAndEnable(code)));
    this.services.navigation.navigate({ view: enterKeyView, viewModel });
  }

  gotoDone(isDeviceTrusted = false): void {
    const { handOver, navigation } = this.services;
    const viewModel = new MfaDoneViewModel(this.services, '', isDeviceTrusted);
    viewModel.bind('next', () => viewModel.submit(() => handOver.redirectToHome()));
    navigation.navigate({ view: doneView, viewModel });
  }
}
