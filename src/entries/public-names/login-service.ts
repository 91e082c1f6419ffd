import type { LoginResult } from '../../platform/identity/security-key-service';
import { stored } from '../../shell/storage/keys';
import { getCurrentParams, getInitialView, type SignInServices } from '../../signin';
import { proveSecondFactor } from '../../signin/flows/prove-second-factor';
import { loginQuery, sendToken, timeZoneOffset } from '../../signin/flows/token-exchange';
import { normalizeName } from '../../signin/flows/visitor';
import { withLoader } from '../../signin/page/with-loader';
import { initLoginService } from '../../signin/start/start-page';
import type { SignInResult } from '../../signin/user-data';
import { share } from './share';

type ExistingAccount = Parameters<SignInServices['accountViews']['getExistingAccountView']>[0];

/** The page's services as one object, as scripts of editions know them. */
export function publicLoginService(services: SignInServices): object {
  const { accounts, app, checks, handOver, languageService, loginService, messages, navigation } = services;
  const { outsidePages, page, partnerSignIn, privateKeys, reports, server, terms, visitor } = services;
  const members = {
    isMobileApp: page.isNativeShell,
    /** A code was entered on a device that is to be remembered, and the service doesn't know yet. */
    shouldUpdateProfileDevices: false,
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
    /** Answers the identity token. */
    showEnterCodeView: (answer: Exclude<LoginResult, { success: true }>) =>
      proveSecondFactor(answer, services, async (token, isRemembered) => {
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
      visitor.loggedUserId = String(id);
    },
    setUserLanguage: ({ language }: { language?: string }) => {
      if (language) languageService.userLanguage = language;
    },
    getPrivateKey: () => privateKeys.read()?.privateKey ?? '',
    generateGuid: () => crypto.randomUUID(),

    // Editions that bring a sign-in of their own put it together from these.
    _sendToken: (token: string, provider: SignInResult['provider']) => sendToken(token, provider, services),
    _onLoginSuccess: (result: SignInResult) => loginService.onLoginSuccess(result),
    _setupAnonymousUser: () => loginService.setupAnonymousUser(),
    _checkTermsAccepted: (data: { termsAccepted?: boolean }) => handOver.checkTermsAccepted(data),
    _changeLanguage: (id: string) => languageService.changeLanguage(id),
    _guardSlowPromise: <Reply>(work: Promise<Reply>) => withLoader(app, () => work).finally(() => app.hideLoading()),
    _trackLoginError: (error: unknown) => reports.trackLoginError(error),
    _getCurrentParams: () => getCurrentParams(),
    _normalizeName: normalizeName,
    _getAnonymousUserString: () => localStorage.getItem(stored.vemoCurrentUser.key) ?? undefined,
    _getLoginQueryArgs: () => `?${loginQuery(services)}`,
    _getTermsAcceptedQueryArg: () => (terms.userAccepted ? 'userAccepted=true' : ''),
    _getTimezoneQueryArg: () => `tzOffset=${timeZoneOffset()}`,
  };
  share(members, services, 'specificService');
  share(members, visitor, 'email', 'name', 'password', 'code', 'loggedVemoData', 'loggedUserId', 'getInitials');
  share(members, visitor, 'updateEmail', 'updatePassword', 'updateCode', 'getResetAccountId', 'setResetAccountId');
  share(members, visitor, 'updateFamilyInvitation', 'getFamilyInvitationData');
  share(members, checks, 'validateEmail', 'validatePassword');
  share(
    members,
    loginService,
    'loginWithCredentials',
    'forgotPassword',
    'resetPassword',
    'loginAnonymously',
    'loginSAML',
  );
  share(
    members,
    loginService,
    'loginGoogle',
    'loginFacebook',
    'loginApple',
    'loginWithSocialProvider',
    'navigateToMain',
  );
  share(members, partnerSignIn, 'getSAMLUserData', 'tryLoginWithOrdavio');
  share(members, accounts, 'checkAmazonAccount', 'checkSAMLAccount', 'emailCodeVerification', 'verifyEmail');
  share(members, accounts, 'getEmailByVerificationCode');
  share(members, server, 'url', 'sendRequest');
  share(members, messages, 'showError', 'showMessage');
  share(members, reports, 'trackLoginEvent');
  share(members, terms, 'userAccepted', 'markTermsAccepted', 'navigateToAcceptTerms');
  share(members, handOver, 'storeLoginVemoData', 'onBeforeRedirectToHome', 'redirectToHome', 'getWebLocation');
  share(members, languageService, 'userLanguage', 'userLanguageName', 'changeLanguage');
  share(members, outsidePages, 'openTermsAndConditions', 'openPrivacyPolicy', 'goToVemoraSite', 'openOtherApp');
  share(members, navigation, 'viewsById', 'navigate', 'navigateBack', 'navigateToLoginMain', 'navigateToSignUp');
  return members;
}
