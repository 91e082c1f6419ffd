import { texts } from '../localization';
import { placeholderModule } from '../shell/placeholder/section-placeholder';
import { sectionIcons } from '../shell/section-icons';
import type { Services } from '../shell/services';
import { AccountSettingsService } from './settings/account-settings-service';

export function registerProfile(services: Services): void {
  const profile = placeholderModule(services, 'profile', {
    icon: sectionIcons.profile,
    title: texts.profile,
    text: texts.profileComing,
    // The link of a share shows somebody else's profile.
    links: services.user.isShare ? [] : [{ text: texts.settings, open: () => services.accountActions.showOptions() }],
  });
  const contentHub = placeholderModule(services, 'contenthub', {
    icon: sectionIcons.contenthub,
    title: texts.findDoctorTitle,
    text: texts.contentHubComing,
  });
  const settings = new AccountSettingsService(services);
  services.moduleService.register('profile', {
    ...profile,
    prepareDefaultView(done) {
      profile.prepareDefaultView?.(done);
      settings.openMfaSettings();
    },
  });
  services.moduleService.register('contenthub', contentHub);
  // Sign-in has accepted the invitation. The user stays where they are.
  services.appRequests.register('accept-invite', () => {}, { isAlone: true });
}
