import { texts } from '../../localization';
import type { Services } from '../../shell/services';

/** Switches to the account holder after another device has removed the active member from the family. `leave` does
 *  nothing while a form has unsaved entries, so it is called each time that a view is shown. */
export function followRemoval({ app, dialogs, moduleService, navigation, profileService }: Services): void {
  app.viewEngine.bind('shown', () => profileService.removal.leave());
  profileService.bind('activeMemberRemoved', async () => {
    void dialogs.showMessage(texts.memberRemoved);
    await navigation.goBackToFirstAndWait();
    // The open section still has the removed member's data, so it starts again.
    moduleService.refreshCurrentModule();
  });
}
