import { texts } from '../../localization';
import { canHaveSecondFactor } from '../../shell/account/options/sign-in-kind';
import type { Services } from '../../shell/services';
import { stored } from '../../shell/storage/keys';
import type { ProfileModule } from '../section/profile-module';
import { notificationSettingsView } from './notifications/view';
import { twoFactorAuthSettingsView } from './two-factor/view';

/** Opens the screens for settings of the account. These settings are the same for all persons of the family. */
export class AccountSettingsService {
  constructor(private readonly services: Services) {
    services.viewService.registerViews([notificationSettingsView, twoFactorAuthSettingsView]);
    services.accountActions.accountRows.push({
      group: 'general',
      text: texts.notificationSettingsLabel,
      id: 'settings-notifications-patient',
      open: () => this.#section.onOpenNotificationSettings(),
    });
    services.accountActions.accountRows.push({
      group: 'account',
      text: texts.twoFactorAuthHeader,
      id: 'mfa-settings',
      isShown: () => canHaveSecondFactor(services.user),
      open: () => this.#section.onOpenTwoFactorAuthSettings(),
    });
  }

  /** profile module with the functions that scripts of clinics may have replaced */
  get #section(): ProfileModule {
    return this.services.moduleService.getModuleByName('profile')!;
  }

  openNotificationSettings(): void {
    const { featureParts, viewService } = this.services;
    viewService.navigateToView(notificationSettingsView, async () => {
      const [{ NotificationSettingsViewModel }] = await Promise.all([
        import('./notifications/notification-settings-view-model'),
        featureParts.ready('profile'),
      ]);
      const viewModel = new NotificationSettingsViewModel(this.services);
      viewService.showLoading(notificationSettingsView, viewModel.load());
      return viewModel;
    });
  }

  openTwoFactorAuthSettings(): void {
    this.services.viewService.navigateToView(twoFactorAuthSettingsView, async () => {
      try {
        const [{ TwoFactorAuthSettingsViewModel }, profile] = await Promise.all([
          import('./two-factor/two-factor-auth-settings-view-model'),
          this.services.profileService.readParentProfile(),
        ]);
        return new TwoFactorAuthSettingsViewModel(this.services, profile);
      } catch (error) {
        // Without a view model, `navigateToView` closes the view again.
        void this.services.dialogs.showMessage(error);
        return undefined;
      }
    });
  }

  /** Opens the two-factor settings again when the user returns from changing them on the sign-in page. */
  openMfaSettings(): void {
    if (stored.fromMfa.take() && canHaveSecondFactor(this.services.user)) this.openTwoFactorAuthSettings();
  }
}
