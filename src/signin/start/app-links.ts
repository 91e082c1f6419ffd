import { config } from '../../config';
import { texts } from '../../localization';
import type { AppLink } from '../../platform/native-shell';
import { stored } from '../../shell/storage/keys';
import { parseJson } from '../../shell/storage/stored-value';
import { withLoader } from '../page/with-loader';
import { decode } from '../page-address';
import type { SignInServices } from '../services';
import type { NewIdentity } from '../user-data';
import { openPasswordStep } from './email-code';

const EMAIL_VERIFIED = 'email-verified/';

/** Listens to the deep links with which the phone opens the application. The links are handled only after the returned
 *  function was called. */
export function followAppLinks(services: SignInServices): () => void {
  let begin = () => {};
  const started = new Promise<void>((resolve) => {
    begin = resolve;
  });
  // Removes data of an earlier visit, which may have been somebody else's.
  for (const value of [stored.appLinkEventData, stored.ordavioLinkData]) value.remove();
  services.nativeShell.onAppLink(async (link) => {
    if (!link.path) return;
    await started;
    await openAppLink(link, services).catch((error) => services.messages.showError(error));
  });
  return begin;
}

export async function openAppLink(link: AppLink, services: SignInServices): Promise<void> {
  const { appRequests, loginService, partnerSignIn, specificService } = services;
  stored.vemoraSection.write('messages');
  stored.appLinkEventData.write(link);
  if (link.path.includes(EMAIL_VERIFIED)) await openEmailVerifiedLink(link.path, services);
  specificService.onUniversalLink(link);

  if (link.params?.ordavio) {
    const answer = await partnerSignIn.tryLoginWithOrdavio(link.params.ordavio);
    if (answer) stored.ordavioLinkData.write(answer.ordavioLinkData);
  }
  const token = appRequests.getAppRequest('auth');
  if (token) {
    openSectionOfEdition();
    await loginService.loginSAML(await partnerSignIn.getSAMLUserData({ auth_token: token }));
  }
  await beginRegistration(decode(appRequests.getAppRequest('new-registration')), services);
}

/** Begins the registration of a person whom a partner has sent here by a link. */
export async function beginRegistration(text: string | undefined, { loginService }: SignInServices): Promise<void> {
  const sent = parseJson<NewIdentity>(text ?? '');
  if (!sent?.newRegistrationAccount) return;
  openSectionOfEdition();
  const { realEmail = '', subId } = sent.newRegistrationAccount;
  // Copies only these fields, because a stranger's link could also contain keys or a session.
  const registration = loginService.loginSAML({
    newRegistrationAccount: { realEmail: String(realEmail), ...(subId && { subId: String(subId) }) },
    isNewUser: sent.isNewUser,
    language: sent.language,
    loginInfo: { profileData: sent.loginInfo?.profileData },
  });
  // Ignored, because `loginSAML` has already shown the error.
  await registration.catch(() => undefined);
}

async function openEmailVerifiedLink(path: string, services: SignInServices): Promise<void> {
  const { accounts, app, messages, navigation } = services;
  const code = decode(path.split(EMAIL_VERIFIED)[1]!.split(/[?#]/)[0]) ?? '';
  const data = await withLoader(app, () => accounts.getEmailByVerificationCode(code));
  if (!data?.email) {
    messages.showMessage(texts.mailLinkIsOld);
    return navigation.navigateToLoginMain();
  }
  await openPasswordStep({ ...data, code }, services);
}

const openSectionOfEdition = () => {
  const { vemoraSection } = config.featuresConfig as { vemoraSection?: string };
  stored.vemoraSection.write(vemoraSection ?? 'messages');
};
