import { containsEmail } from '../../shell/helpers/email';
import type { Services } from '../../shell/services';
import { lend } from './lend';

/** What users do with their account. Scripts find it on the module service. */
export const accountNames = ({ accountActions }: Pick<Services, 'accountActions'>) => ({
  ...lend(accountActions, 'showOptions', 'changeLanguage', 'switchSendNotifications', 'submitFeedback'),
  ...lend(accountActions, 'exportPersonalData', 'goToTermsAndCond', 'goToPrivacyPolicy', 'reload'),
  ...lend(accountActions, 'login', 'logout', 'logoutNative', 'logoutWeb'),
  ...lend(accountActions, 'prepareLogoutMenu', 'prepareReadOnlyMode'),
  validateEmail: containsEmail,
});
