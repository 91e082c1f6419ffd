import { texts } from '../localization';
import type { Services } from '../shell/services';
import { ContentHubModule } from './content-hub/content-hub-module';
import { familyIcon } from './family/icons';
import { registerLabs } from './labs/register';
import { ProfileModule } from './section/profile-module';
import { AccountSettingsService } from './settings/account-settings-service';

/** Resolves with whether the active person is still in the family. */
async function checkActiveMember(services: Services): Promise<boolean> {
  const { activeProfileService, featureParts } = services;
  const id = activeProfileService.getId();
  if (activeProfileService.isMainProfileActive()) return true;
  await featureParts.ready('profile');
  const { profileService } = services;
  // While `profile` reads the record, it may find out that the person was removed from the family on another device. It
  // then makes the account holder the active person. So the lines below check whether the person with this `id` still
  // belongs to the family.
  const { familyMembers = [] } = (await profileService.profile()) ?? {};
  if (profileService.removal.isOf(id!)) return false;
  return id === activeProfileService.getId() || familyMembers.some(({ _id }) => String(_id) === id);
}

/** Forgets views that are open in other sections, because they show the previous person. Conversations stay, because
 *  they belong to the whole family. */
function leaveOldRecords({ navigationState, sectionService }: Services): void {
  for (const section of Object.keys(navigationState.hashStates))
    if (section !== sectionService.currentSection && section !== 'messages') sectionService.forgetOpenViews(section);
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
      open: () => services.familyService.navigateToFamily(),
    },
  ];
  services.activeProfileService.isInFamily = () => checkActiveMember(services);
  services.appState.bind('running', () => void checkActiveMember(services));
  services.activeProfileService.bind('personChosen', () => leaveOldRecords(services));
  // Opening a conversation can make a family member active. This member may have left the family in the meantime.
  services.activeProfileService.bind('activeProfileChanged', () => void checkActiveMember(services));
  registerLabs(services);
  const settings = new AccountSettingsService(services);
  moduleService.register('profile', new ProfileModule(services, settings));
  moduleService.register('contenthub', new ContentHubModule(services));
  // Does nothing, because the sign-in page has accepted the invitation already.
  appRequests.register('accept-invite', () => {}, { isAlone: true });
}
