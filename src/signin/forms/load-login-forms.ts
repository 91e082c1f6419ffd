import { texts } from '../../localization';
import { deleteCookie, writeCookie } from '../../shell/helpers/cookies';
import { isTestUserMode } from '../../shell/helpers/test-user-mode';
import type { ApiPath } from '../../shell/requests/operations';
import { stored } from '../../shell/storage/keys';
import { decode } from '../page-address';
import { pageValues } from '../page-values';
import { codeSegment } from '../server/sign-in-server';
import type { SignInServices } from '../services';
import { storedHere } from '../stored-keys';
import { type FormVisit, noteFormVisit, readFormVisit } from './form-visit';
import type { LoginFormDefinition } from './login-form';

type Needs = Pick<SignInServices, 'appRequests' | 'page' | 'server'>;

/** Loads the forms that this visitor is asked to fill in. */
export async function loadLoginForms(services: Needs): Promise<void> {
  const { page, server } = services;
  const { beforeLoginForm, afterEssentialsForm, formSkipToken } = pageValues;
  if (beforeLoginForm || afterEssentialsForm || formSkipToken || isTestUserMode(page.isNativeShell)) return;
  const { formId, skipToken } = readRequests(services);
  pageValues.loginForms ??= readFormVisit().answered;
  // The token tells the service that the visitor has answered the forms elsewhere.
  if (skipToken) {
    pageValues.formSkipToken = skipToken;
    forgetRequests(page.isNativeShell);
  }

  const forms = await server.sendRequest<LoginFormDefinition[]>(formsPath(skipToken));
  const find = (type: LoginFormDefinition['type']) => chooseForm(forms, type, formId);
  pageValues.beforeLoginForm = find('beforeLogin');
  pageValues.afterEssentialsForm = find('afterEssentials');
  const isFound = pageValues.beforeLoginForm || pageValues.afterEssentialsForm;
  if (!skipToken && formId && isFound) forgetRequests(page.isNativeShell);
}

/** Returns the form id and the skip token from the link that has opened the page. After a reload, they come from the
 *  storage of the browser tab. */
function readRequests({ appRequests }: Needs): FormVisit['asked'] {
  const formId = appRequests.getAppRequest('form-id', true);
  const skipToken = appRequests.getAppRequest('form-skip', true);
  if (formId || skipToken) {
    // Deletes the stored answers if the link has just been opened, because they may come from another person who opened
    // such a link in this browser tab before. After a reload, it is still the same person, so the answers are kept.
    if (!isReloaded()) storedHere.formVisit.remove();
    noteFormVisit({ asked: { formId, skipToken } });
  }
  const asked = readFormVisit().asked ?? { formId, skipToken };
  // The service finds the form by this cookie. After a reload, the cookie is missing, because `forgetRequests` has
  // deleted it.
  if (asked.formId && !formId) writeCookie('appRequest-form-id', asked.formId);
  return asked;
}

const isReloaded = (): boolean =>
  performance.getEntriesByType('navigation').some((entry) => (entry as PerformanceNavigationTiming).type === 'reload');

function formsPath(skipToken: string): ApiPath {
  const { loginConfirmationCode, loginDoctorCode } = pageValues;
  const kind = skipToken ? 'Skip' : loginConfirmationCode ? 'Confirmation' : 'Doctor';
  const code = skipToken || decode(loginConfirmationCode ?? loginDoctorCode) || '';
  return `getLoginForms${kind}/${texts._language}/${codeSegment(code)}`;
}

/** Returns the preferred form of a type, or else the first one. With `formId`, only that form is considered. */
export function chooseForm(
  forms: LoginFormDefinition[],
  type: LoginFormDefinition['type'],
  formId?: string,
): LoginFormDefinition | undefined {
  const offered = forms.filter((form) => form.type === type && (!formId || String(form.id) === formId));
  return offered.find(({ isDefault }) => isDefault) ?? offered[0];
}

function forgetRequests(isNativeShell: boolean): void {
  if (isNativeShell) stored.appLinkEventData.remove();
  else for (const name of ['form-id', 'form-skip']) deleteCookie(`appRequest-${name}`);
}
