import '../config/complete';
import { config } from '../config';
import { createNativeShell } from '../platform/native-shell';
import type { PrivateKeyStore } from '../platform/private-key/private-key-store';
import { openStorage } from '../platform/storage/open-storage';
import { Launcher } from '../shell/launcher/launcher';
import { describe, withoutSecrets } from '../shell/reports/error-text';
import { sendReport } from '../shell/reports/send-report';
import { stored } from '../shell/storage/keys';
import type { UserData } from '../shell/user/user-data';

openStorage();
const shell = createNativeShell();
let privateKeys: PrivateKeyStore | undefined;

// Only the phone's application needs the launcher. In a browser, the site knows who is signed in and redirects to the
// right page.
if (shell.isPresent)
  void new Launcher({
    shell,
    prepareKeys,
    openPage: (file) => location.replace(file),
    logError: (error) => console.error(textOf(error)),
  }).start();
else location.replace('/');

function textOf(error: unknown): string {
  return withoutSecrets(describe(error), privateKeys?.held);
}

/** Prepares the private key of a user without an account. The code for this is loaded only for such users. */
async function prepareKeys(siteRoot: string, userData: UserData): Promise<void> {
  const [{ KeyRecordService }, { PrivateKeyStore }] = await Promise.all([
    import('../platform/identity/key-record-service'),
    import('../platform/private-key/private-key-store'),
  ]);
  privateKeys = new PrivateKeyStore();
  await privateKeys.open();
  const trackError = (error: unknown) => {
    const report = { errorMessage: textOf(error), userId: userData.id, page: 'home' };
    sendReport(`${siteRoot}/trackClientError`, report);
  };
  const keyService = new KeyRecordService({
    config,
    privateKeys,
    stored,
    sessionToken: () => stored.sessionCookie.read() ?? null,
    trackError,
  });
  keyService.init(siteRoot);
  await keyService.prepareSecurityKeyForAnonymous(userData);
}
