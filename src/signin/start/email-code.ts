import { texts } from '../../localization';
import { parseJson } from '../../shell/storage/stored-value';
import { isActivationPage } from '../activation/activation-profile';
import { createCodeStep, createPasswordStep } from '../activation/activation-steps';
import { pageValues } from '../page-values';
import type { SignInServices } from '../services';
import { storedHere } from '../stored-keys';
import type { EmailCodeData } from '../user-data';

/** Goes on where the link of an e-mail left off, or where the page was reloaded while the user looked for the code. */
export async function continueWithEmailCode(services: SignInServices): Promise<void> {
  const { accountViews, navigation, visitor } = services;
  const data = readCodeData(services);
  if (data?.email) return openPasswordStep(data, services);
  if (isOldLink()) services.messages.showMessage(texts.mailLinkIsOld);
  if (storedHere.emailVerificationWaiting.read() !== 'true' || !visitor.email) return;
  // The new account lost its address with the reload.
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

/** The link of a mail has done its work, or that of a later mail has taken its place. */
export const isOldLink = (): boolean =>
  location.pathname.startsWith('/email-verified/') &&
  !parseJson<EmailCodeData>(pageValues.userEmailCodeData ?? '')?.email;

/** The e-mail is proved: the user chooses a password. */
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

/** Forms that were answered before the e-mail was sent. */
function takeLoginForms({ otherCodeData }: EmailCodeData): void {
  if (!pageValues.loginForms?.length) pageValues.loginForms = otherCodeData?.loginForms ?? [];
}
