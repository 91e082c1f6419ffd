import { texts } from '../../localization';
import type { Services } from '../../shell/services';

/** Switches to the account holder if the family member shown here was removed on another device. */
export function followRemoval({ app, dialogs, moduleService, navigation, profileService }: Services): void {
  // `leave` does nothing while a form has unsaved entries, so each view that is shown tries again.
  app.viewEngine.bind('shown', () => profileService.removal.leave());
  profileService.bind('activeMemberRemoved', async () => {
    void dialogs.showMessage(texts.memberRemoved);
    await navigation.goBackToFirstAndWait();
    // The open section still has the removed member's data, so it starts again.
    moduleService.refreshCurrentModule();
  });
}
