import { texts } from '../../localization';
import { parseJson } from '../../shell/storage/stored-value';
import { isActivationPage } from '../activation/activation-profile';
import { createCodeStep, createPasswordStep } from '../activation/activation-steps';
import { pageValues } from '../page-values';
import type { SignInServices } from '../services';
import { storedHere } from '../stored-keys';
import type { EmailCodeData } from '../user-data';

/** Continues a registration that waits for the code in an e-mail. This is needed when the user opens the link in that
 *  e-mail, and when the browser has reloaded the page while the user was looking for the code in the mail
 *  application. */
export async function continueWithEmailCode(services: SignInServices): Promise<void> {
  const { accountViews, navigation, visitor } = services;
  const data = readCodeData(services);
  if (data?.email) return openPasswordStep(data, services);
  if (isOldLink()) services.messages.showMessage(texts.mailLinkIsOld);
  if (storedHere.emailVerificationWaiting.read() !== 'true' || !visitor.email) return;
  // After a reload, `visitor.email` still has the registration's e-mail address, because it is stored in the browser.
  // The data for the new account (`signUp.current`) has lost it. `updateEmail` adds the address there again.
  visitor.updateEmail(visitor.email);
  const entry = await (isActivationPage() ? createCodeStep(services) : accountViews.getEmailVerificationView());
  navigation.navigate({ ...entry, transition: 'none' });
}

function readCodeData({ reports }: SignInServices): EmailCodeData | undefined {
  const { userEmailCodeData } = pageValues;
  if (!userEmailCodeData) return undefined;
  const data = parseJson<EmailCodeData>(userEmailCodeData);
  if (!data) reports.trackError('The data of the e-mail code is no JSON');
  return data && { ...data, email: data.email?.trim().toLowerCase() };
}

/** Returns whether the link in an e-mail is no longer valid: it was used already, or a later e-mail has replaced it. */
export const isOldLink = (): boolean =>
  location.pathname.startsWith('/email-verified/') &&
  !parseJson<EmailCodeData>(pageValues.userEmailCodeData ?? '')?.email;

/** Opens the view for choosing a password, once the e-mail address is verified. */
export async function openPasswordStep(data: EmailCodeData, services: SignInServices): Promise<void> {
  const { accountViews, navigation, visitor } = services;
  const { email = '', code = '', isActivation, otherCodeData } = data;
  storedHere.emailVerificationWaiting.remove();
  visitor.updateEmail(email);
  visitor.updateCode(code);
  if (otherCodeData?.familyInvitation) visitor.updateFamilyInvitation(otherCodeData.familyInvitation);
  takeLoginForms(data);
  if (isActivation) visitor.setResetAccountId(otherCodeData?.profile?.userId);
  const entry = await (isActivation ? createPasswordStep(services) : accountViews.getNewEmailAccountView());
  navigation.navigate({ ...entry, transition: 'none' });
}

/** Restores the forms that were answered before the e-mail was sent. */
function takeLoginForms({ otherCodeData }: EmailCodeData): void {
  if (!pageValues.loginForms?.length) pageValues.loginForms = otherCodeData?.loginForms ?? [];
}
