import { texts } from '../../localization';
import type { Services } from '../../shell/services';

/** Handles the removal of the family member who is shown. Each time a view opens, this checks whether the account
 *  holder can be shown instead. The open section then starts again, because it still has the removed member's data. */
export function followRemoval({ app, dialogs, moduleService, navigation, profileService }: Services): void {
  app.viewEngine.bind('shown', () => profileService.removal.leave());
  profileService.bind('activeMemberRemoved', async () => {
    void dialogs.showMessage(texts.memberRemoved);
    await navigation.goBackToFirstAndWait();
    moduleService.refreshCurrentModule();
  });
}
