import { texts } from '../../localization';
import type { Services } from '../../shell/services';

/** What the section still shows is about somebody who has left the family. It begins anew with the account holder. */
export function followRemoval({ app, dialogs, moduleService, navigation, profileService }: Services): void {
  app.viewEngine.bind('shown', () => profileService.removal.leave());
  profileService.bind('activeMemberRemoved', async () => {
    void dialogs.showMessage(texts.memberRemoved);
    await navigation.goBackToFirstAndWait();
    moduleService.refreshCurrentModule();
  });
}
