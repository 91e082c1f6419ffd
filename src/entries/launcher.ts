import '../config/complete';
import { config } from '../config';
import { createNativeShell } from '../platform/native-shell';
import { openStorage } from '../platform/storage/open-storage';
import { Launcher } from '../shell/launcher/launcher';
import { describe, withoutSecrets } from '../shell/reports/error-text';
import { sendReport } from '../shell/reports/send-report';
import { stored } from '../shell/storage/keys';
import type { UserData } from '../shell/user/user-data';

openStorage();
const shell = createNativeShell();

// In a browser the site knows who is signed in and sends them to the right page.
if (shell.isPresent) void new Launcher({ shell, prepareKeys, openPage: (file) => location.replace(file) }).start();
else location.replace('/');

/** Whoever has an account never loads this. */
async function prepareKeys(siteRoot: string, userData: UserData): Promise<void> {
  const [{ KeyRecordService }, { PrivateKeyStore }] = await Promise.all([
    import('../platform/identity/key-record-service'),
    import('../platform/private-key/private-key-store'),
  ]);
  const privateKeys = new PrivateKeyStore();
  await privateKeys.open();
  const trackError = (error: unknown) => {
    const errorMessage = withoutSecrets(describe(error), [stored.sessionCookie.read()]);
    sendReport(`${siteRoot}/trackClientError`, { errorMessage, userId: userData.id, page: 'home' });
  };
  const keyService = new KeyRecordService({
    config,
    privateKeys,
    sessionToken: () => stored.sessionCookie.read() ?? null,
    trackError,
  });
  keyService.init(siteRoot);
  await keyService.prepareSecurityKeyForAnonymous(userData);
}
