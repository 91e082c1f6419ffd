import { texts } from '../../localization';
import type { Services } from '../../shell/services';

/** Handles the removal of the family member who is shown. The open section still has that member's data, so it starts
 *  again with the data of the account holder. */
export function followRemoval({ app, dialogs, moduleService, navigation, profileService }: Services): void {
  app.viewEngine.bind('shown', () => profileService.removal.leave());
  profileService.bind('activeMemberRemoved', async () => {
    void dialogs.showMessage(texts.memberRemoved);
    await navigation.goBackToFirstAndWait();
    moduleService.refreshCurrentModule();
  });
}
