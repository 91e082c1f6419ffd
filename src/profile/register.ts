import { texts } from '../localization';
import { placeholderModule } from '../shell/placeholder/section-placeholder';
import { sectionIcons } from '../shell/section-icons';
import type { Services } from '../shell/services';
import { familyIcon } from './family/icons';
import { registerLabs } from './labs/register';
import { ProfileModule } from './section/profile-module';
import { AccountSettingsService } from './settings/account-settings-service';

/** Another device may have taken the member who is shown out of the family. */
async function checkActiveMember(services: Services): Promise<void> {
  if (services.activeProfileService.isMainProfileActive()) return;
  await services.featureParts.ready('profile');
  await services.profileService.profile();
}

export function registerProfile(services: Services): void {
  const { appRequests, featureParts, moduleService } = services;
  featureParts.add('profile', { load: async () => (await import('./services')).createProfileServices });
  services.profileRows = [
    {
      name: 'family',
      text: texts.familyTitle,
      icon: familyIcon,
      group: 'family',
      order: 10,
      isOfParent: true,
      open: () => services.familyService.navigateToFamily(),
    },
  ];
  services.appState.bind('running', () => checkActiveMember(services));
  registerLabs(services);
  const settings = new AccountSettingsService(services);
  moduleService.register('profile', new ProfileModule(services, settings));
  moduleService.register(
    'contenthub',
    placeholderModule(services, 'contenthub', {
      icon: sectionIcons.contenthub,
      title: texts.findDoctorTitle,
      text: texts.contentHubComing,
    }),
  );
  // Sign-in has accepted the invitation. The user stays where they are.
  appRequests.register('accept-invite', () => {}, { isAlone: true });
}
