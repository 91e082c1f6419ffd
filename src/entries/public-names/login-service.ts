/*
 * Gathers the members of many sign-in services into one object, in two ways. Members written out
 * in the object literal adapt a call: they fill in `services`, convert an argument or join several
 * steps. The others are added by `shareMembers` as accessors, so a read takes the service's
 * present member and a write lands in the service. A script that replaces such a member therefore
 * changes it for the application too, whereas replacing a member of the literal changes only this
 * object.
 */
import type { LoginResult } from '../../platform/identity/security-key-service';
import { stored } from '../../shell/storage/keys';
import { getCurrentParams, getInitialView, type SignInServices } from '../../signin';
import { proveSecondFactor } from '../../signin/flows/prove-second-factor';
import { loginQuery, sendToken, timeZoneOffset } from '../../signin/flows/token-exchange';
import { normalizeName } from '../../signin/flows/visitor';
import { withLoader } from '../../signin/page/with-loader';
import { initLoginService } from '../../signin/start/start-page';
import type { SignInResult } from '../../signin/user-data';
import { shareMembers } from './share-members';

type ExistingAccount = Parameters<SignInServices['accountViews']['getExistingAccountView']>[0];

/** Adapter that offers the page's services as a single object, as clinics' scripts expect. */
export function publicLoginService(services: SignInServices): object {
  const { accounts, app, checks, handOver, languageService, loginService, messages, navigation } = services;
  const { outsidePages, page, partnerSignIn, privateKeys, reports, server, terms, visitor } = services;
  const members = {
    isMobileApp: page.isNativeShell,
    /** true if the user wants this device to be remembered, and the service hasn't stored this wish yet */
    shouldUpdateProfileDevices: false,
    // As an accessor, this asks `visitor` at each read. A plain property would keep the value from
    // the moment when the object was built.
    get resetAccountId() {
      return visitor.getResetAccountId();
    },
    set resetAccountId(id) {
      visitor.setResetAccountId(id);
    },
    get familyInvitation() {
      return visitor.getFamilyInvitationData();
    },
    initLoginService: () => initLoginService(services),
    /** Asks for the second factor, and resolves with the identity token. */
    showEnterCodeView: (answer: Exclude<LoginResult, { success: true }>) =>
      proveSecondFactor(answer, services, async (token, isRemembered) => {
        // Writes to the same object that the script holds, before the token is handed on, so the
        // wish is already there when the script continues with the token.
        members.shouldUpdateProfileDevices = isRemembered;
        return token;
      }),
    navigateToFoundExistingAccount: async (account: ExistingAccount) =>
      navigation.navigate(await services.accountViews.getExistingAccountView(account)),
    showLoginLoader: () => app.showLoading(),
    hideLoginLoader: () => app.hideLoading(),
    getCurrentParams: () => getCurrentParams(),
    getInitialView: (skipForm?: boolean) => getInitialView(services, skipForm),
    setLoggedUser: (id: string | number) => {
      // Converts numbers, so 42 is stored as '42'. The shared `loggedUserId` below writes to the
      // same field without this conversion.
      visitor.loggedUserId = String(id);
    },
    setUserLanguage: ({ language }: { language?: string }) => {
      // A missing or empty language leaves the present one in place. Assigning the shared
      // `userLanguage` below has no such check.
      if (language) languageService.userLanguage = language;
    },
    // Gives an empty string when nothing is stored, so scripts needn't check for null or
    // undefined.
    getPrivateKey: () => privateKeys.read()?.privateKey ?? '',
    generateGuid: () => crypto.randomUUID(),

    // Clinics' scripts call these functions, although the names look private.
    _sendToken: (token: string, provider: SignInResult['provider']) => sendToken(token, provider, services),
    _onLoginSuccess: (result: SignInResult) => loginService.onLoginSuccess(result),
    _setupAnonymousUser: () => loginService.setupAnonymousUser(),
    _checkTermsAccepted: (data: { termsAccepted?: boolean }) => handOver.checkTermsAccepted(data),
    _changeLanguage: (id: string) => languageService.changeLanguage(id),
    // The work is already running when it arrives here, because the caller passes a promise and
    // not a function. `finally` hides the loader after success and failure alike, and passes the
    // result or the error on to the caller.
    _guardSlowPromise: <Reply>(work: Promise<Reply>) => withLoader(app, () => work).finally(() => app.hideLoading()),
    _trackLoginError: (error: unknown) => reports.trackLoginError(error),
    _getCurrentParams: () => getCurrentParams(),
    _normalizeName: normalizeName,
    // `getItem` gives null for a missing entry, which becomes undefined here. An existing entry is
    // returned as the stored text, without parsing.
    _getAnonymousUserString: () => localStorage.getItem(stored.vemoCurrentUser.key) ?? undefined,
    // Adds the leading `?` itself. The next two functions return bare pieces without `?` or `&`,
    // so whoever joins them must add the separators, and must expect an empty piece while the
    // terms aren't accepted.
    _getLoginQueryArgs: () => `?${loginQuery(services)}`,
    _getTermsAcceptedQueryArg: () => (terms.userAccepted ? 'userAccepted=true' : ''),
    _getTimezoneQueryArg: () => `tzOffset=${timeZoneOffset()}`,
  };
  // `publishSignInNames` sets `services.specificService` only after this function has returned,
  // because creating that service may need this object. The accessor looks it up when it is read,
  // so scripts get the later value.
  shareMembers(members, services, 'specificService');
  // Functions are bound to their service at each read, so they also work when a script stores them
  // in a variable. Two reads give two different function objects, which `===` doesn't treat as
  // equal.
  shareMembers(members, visitor, 'email', 'name', 'password', 'code', 'loggedVemoData', 'loggedUserId', 'getInitials');
  shareMembers(
    members,
    visitor,
    'updateEmail',
    'updatePassword',
    'updateCode',
    'getResetAccountId',
    'setResetAccountId',
  );
  shareMembers(members, visitor, 'updateFamilyInvitation', 'getFamilyInvitationData');
  shareMembers(members, checks, 'validateEmail', 'validatePassword');
  shareMembers(
    members,
    loginService,
    'loginWithCredentials',
    'forgotPassword',
    'resetPassword',
    'loginAnonymously',
    'loginSAML',
  );
  shareMembers(
    members,
    loginService,
    'loginGoogle',
    'loginFacebook',
    'loginApple',
    'loginWithSocialProvider',
    'navigateToMain',
  );
  shareMembers(members, partnerSignIn, 'getSAMLUserData', 'tryLoginWithOrdavio');
  shareMembers(members, accounts, 'checkAmazonAccount', 'checkSAMLAccount', 'emailCodeVerification', 'verifyEmail');
  shareMembers(members, accounts, 'getEmailByVerificationCode');
  shareMembers(members, server, 'url', 'sendRequest');
  shareMembers(members, messages, 'showError', 'showMessage');
  shareMembers(members, reports, 'trackLoginEvent');
  shareMembers(members, terms, 'userAccepted', 'markTermsAccepted', 'navigateToAcceptTerms');
  shareMembers(members, handOver, 'storeLoginVemoData', 'onBeforeRedirectToHome', 'redirectToHome', 'getWebLocation');
  shareMembers(members, languageService, 'userLanguage', 'userLanguageName', 'changeLanguage');
  shareMembers(members, outsidePages, 'openTermsAndConditions', 'openPrivacyPolicy', 'goToVemoraSite', 'openOtherApp');
  shareMembers(members, navigation, 'viewsById', 'navigate', 'navigateBack', 'navigateToLoginMain', 'navigateToSignUp');
  return members;
}
