import { nomenclature, texts } from '../../../localization';
import type { ConfirmOptions } from '../../../shell/dialogs/dialogs';
import type { Services } from '../../../shell/services';
import { stored } from '../../../shell/storage/keys';
import { ViewModel } from '../../../toolkit';
import type { PatientProfile } from '../../model/patient-profile';

declare module '../../../shell/user/user-data' {
  interface CustomData {
    /** country of the account, as a code with two letters */
    profileLocation?: string;
  }
}

type Factor = 'softwareTokenMfa' | 'smsMfa';

/** View model of the settings for two-factor authentication. Changes are made on the sign-in page, because they need
 *  the password. */
export class TwoFactorAuthSettingsViewModel extends ViewModel {
  softwareTokenMfa: boolean;
  smsMfa: boolean;
  readonly phoneNumber: string;
  readonly hasRememberedDevices: boolean;

  constructor(
    private readonly services: Pick<Services, 'dialogs' | 'site' | 'user'>,
    { mfaSettings = {} }: PatientProfile,
  ) {
    super();
    this.softwareTokenMfa = mfaSettings.softwareTokenMfa ?? false;
    this.smsMfa = mfaSettings.smsMfa ?? false;
    this.phoneNumber = mfaSettings.phoneNumber ?? '';
    this.hasRememberedDevices = mfaSettings.hasRememberedDevices ?? false;
  }

  async onTokenChange(factor: Factor, checked: boolean): Promise<void> {
    this[factor] = checked;
    const isWanted = await this.#canLeave(checked ? undefined : turnOff());
    if (!isWanted) {
      this[factor] = !checked;
      return;
    }
    if (checked && factor === 'smsMfa') await this.prepareCountryCode();
    stored[factor].write({ checked, date: Date.now() });
    this.services.site.redirectToLogin(true);
  }

  async onRevokeDevices(): Promise<void> {
    if (!(await this.#canLeave(revokeDevices()))) return;
    stored.revokeDevices.write({ shouldRevokeDevices: true, date: Date.now() });
    this.services.site.redirectToLogin(true);
  }

  /** Stores a telephone code such as "+1" for the sign-in page, where the user enters a telephone number. */
  async prepareCountryCode(): Promise<void> {
    const { user } = this.services;
    const { profileLocation } = user.customData;
    const location = profileLocation ?? (texts._language === 'en' ? 'us' : texts._language);
    const ofEdition = profileLocation ? undefined : await user.getFeatureFlag('defaultPhoneCode');
    const country = nomenclature.locationCountry.find(({ value }) => value === location);
    stored.countryCode.write(String(ofEdition || country?.telephoneCode || ''));
  }

  async #canLeave(question?: ConfirmOptions): Promise<boolean> {
    const { dialogs } = this.services;
    // To change these settings, the user must sign in again, on another page. Without a connection, the application
    // couldn't be opened again from there, so the user stays here.
    if (dialogs.checkForOffline()) return false;
    return !question || dialogs.showConfirmWithOptions({ ...question, modalClass: 'confirm-turn-off' });
  }
}

const turnOff = (): ConfirmOptions => ({
  message: texts.turnOff2FaMessageLabel,
  confirmButtons: texts.turnOff2FaConfirmButtonsLabel,
});

const revokeDevices = (): ConfirmOptions => ({
  message: texts.revokeDevicesMessageLabel,
  confirmButtons: texts.revokeDevicesConfirmButtonsLabel,
});
