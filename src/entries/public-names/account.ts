import { containsEmail } from '../../shell/helpers/email';
import type { Services } from '../../shell/services';
import { share } from './share';

/** Adds functions with which users manage their account to `names`, so that scripts of clinics can call them. The
 *  scripts find them on the global object `$ms`. */
export function shareAccountActions(names: object, { accountActions }: Pick<Services, 'accountActions'>): void {
  share(names, accountActions, 'showOptions', 'changeLanguage', 'switchSendNotifications', 'submitFeedback');
  share(names, accountActions, 'exportPersonalData', 'goToTermsAndCond', 'goToPrivacyPolicy', 'reload');
  share(names, accountActions, 'login', 'logout', 'logoutNative', 'logoutWeb');
  share(names, accountActions, 'prepareLogoutMenu', 'prepareReadOnlyMode');
  Object.assign(names, { validateEmail: containsEmail });
}
