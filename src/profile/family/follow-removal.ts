import { texts } from '../../localization';
import type { Services } from '../../shell/services';

/** Shows the account holder after the active member was removed from the family. While a form has unsaved entries,
 *  `leave` does nothing, so it is called again each time that a view opens. Once the account holder is shown, the open
 *  section starts again, because it still has the removed member's data. */
export function followRemoval({ app, dialogs, moduleService, navigation, profileService }: Services): void {
  app.viewEngine.bind('shown', () => profileService.removal.leave());
  profileService.bind('activeMemberRemoved', async () => {
    void dialogs.showMessage(texts.memberRemoved);
    await navigation.goBackToFirstAndWait();
    moduleService.refreshCurrentModule();
  });
}
