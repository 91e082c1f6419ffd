/*
 * Leads the user through turning the text-message factor on, and turns it off without any view.
 * The public entry methods do their requests first and resolve with a `Step`, a function that
 * opens the next view or leaves for the home page. Turning on starts with the phone view. Its
 * chosen number goes to `#prepare`, which leads either straight to the final view or to the code
 * view first. On each path the identity service is changed before the profile on our own server.
 */
import { loadTelephoneCodes, texts } from '../../../localization';
import type { MfaHelper, UserPhone } from '../../../platform/identity/mfa-helper';
import { stored } from '../../../shell/storage/keys';
import type { Step } from '../../../toolkit';
import type { SignInServices } from '../../services';
import { MfaSmsCodeViewModel } from '../code/mfa-sms-code-view-model';
import type { EnteredCode } from '../code-step';
import { MfaDoneViewModel } from '../done/mfa-done-view-model';
import { resumable } from '../resumable';
import type { MfaSetupController } from '../setup-controller';
import { confirmSmsView, enterPhoneView, smsDoneView } from '../views';
import { type ChosenPhone, MfaPhoneViewModel } from './mfa-phone-view-model';

interface FactorChange {
  isChecked: boolean;
  phoneNumber: string;
  shouldRememberDevice?: boolean;
}

/** Turns the second factor by text message on or off. */
export class SmsMfaSetupController implements MfaSetupController {
  constructor(
    private readonly services: SignInServices,
    private readonly mfaHelper: MfaHelper,
  ) {}

  async enableMfa(): Promise<Step> {
    const [phone, countries] = await Promise.all([this.mfaHelper.checkUserPhone(), loadTelephoneCodes()]);
    return () => this.gotoPhoneEnterView(phone, countries);
  }

  async disableMfa(): Promise<Step> {
    // The profile is changed only after this call has succeeded. If it rejects, the profile still
    // shows the factor as on, which matches the identity service.
    await this.mfaHelper.setSmsMfa(false);
    // Only the profile loses the number. The identity service keeps it, so the user needn't verify it again.
    await this.updateProfile({ isChecked: false, phoneNumber: '' });
    return () => this.services.handOver.redirectToHome();
  }

  async updateProfile({ phoneNumber, ...change }: FactorChange): Promise<void> {
    stored.countryCode.remove();
    // `isChecked` and `shouldRememberDevice` end up beside `phone`, not inside it. If
    // `shouldRememberDevice` is undefined, `JSON.stringify` drops it from the request.
    const body = { type: 'smsMfa', phone: { phoneNumber }, ...change };
    await this.services.server.sendRequest('updateMfaStatus', 'POST', body);
  }

  gotoPhoneEnterView(phone: UserPhone, countries: string[]): void {
    const { handOver, navigation } = this.services;
    const viewModel = new MfaPhoneViewModel(this.services, phone, countries);
    viewModel.bind('next', (chosen) => viewModel.submit(() => this.#prepare(chosen)));
    viewModel.bind('back', () => void handOver.redirectToHome());
    navigation.navigate({ view: enterPhoneView, viewModel });
  }

  gotoEnterSmsCodeView(phoneNumber: string): void {
    const { messages, navigation } = this.services;
    const { mfaHelper } = this;
    const viewModel = new MfaSmsCodeViewModel(this.services, phoneNumber);
    // The order matters: the code proves the number before the factor is turned on, and the
    // profile reports the factor last, once the identity service has it.
    const verifyAndEnable = resumable<EnteredCode>(
      [
        ({ key }) => mfaHelper.confirmPhoneNumber(key),
        () => mfaHelper.setSmsMfa(true),
        ({ shouldRememberDevice }) => shouldRememberDevice && mfaHelper.rememberDevice(),
        ({ shouldRememberDevice }) => this.updateProfile({ isChecked: true, phoneNumber, shouldRememberDevice }),
      ],
      () => this.gotoSmsDone(phoneNumber, viewModel.shouldRememberDevice),
    );
    viewModel.bind('next', (code) => viewModel.submit(() => verifyAndEnable(code)));
    // `failed` is the second argument of `then`, so it gets only a rejection of `resendCode`, not
    // an error thrown while the message is shown.
    viewModel.bind('resendCodeEvent', ({ failed }) =>
      mfaHelper
        .resendCode()
        .then(() => messages.showMessage(texts.clientMfaCodeSent, texts.mfaSmsConfirmTitle), failed),
    );
    navigation.navigate({ view: confirmSmsView, viewModel });
  }

  gotoSmsDone(phoneNumber: string, isDeviceTrusted = false): void {
    const { handOver, navigation } = this.services;
    const viewModel = new MfaDoneViewModel(this.services, phoneNumber, isDeviceTrusted);
    viewModel.bind('next', () => viewModel.submit(() => handOver.redirectToHome()));
    navigation.navigate({ view: smsDoneView, viewModel });
  }

  /** Turns on the second factor with the chosen telephone number if the number was verified before. Otherwise sends a
   *  code to it, which the user has to enter first. */
  async #prepare({ phoneNumber, phoneNumberVerified, phoneNumberExisting }: ChosenPhone): Promise<Step> {
    const { mfaHelper } = this;
    // The phone view passes true here only for the account's unchanged number. A newly typed one
    // always arrives as unverified.
    if (phoneNumberVerified) {
      await mfaHelper.setSmsMfa(true);
      await this.updateProfile({ isChecked: true, phoneNumber });
      return () => this.gotoSmsDone(phoneNumber);
    }
    // A number that the account already has, but never verified, needs just another code. A
    // different number must first be added to the account.
    await (phoneNumberExisting ? mfaHelper.resendCode() : mfaHelper.addUserPhone(phoneNumber));
    return () => this.gotoEnterSmsCodeView(phoneNumber);
  }
}
