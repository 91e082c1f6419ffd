import { containsEmail } from '../../shell/helpers/email';
import type { Services } from '../../shell/services';
import { share } from './share';

/** Publishes functions with which users manage their account. Scripts find them on the module service. */
export function shareAccountActions(names: object, { accountActions }: Pick<Services, 'accountActions'>): void {
  share(names, accountActions, 'showOptions', 'changeLanguage', 'switchSendNotifications', 'submitFeedback');
  share(names, accountActions, 'exportPersonalData', 'goToTermsAndCond', 'goToPrivacyPolicy', 'reload');
  share(names, accountActions, 'login', 'logout', 'logoutNative', 'logoutWeb');
  share(names, accountActions, 'prepareLogoutMenu', 'prepareReadOnlyMode');
  Object.assign(names, { validateEmail: containsEmail });
}
