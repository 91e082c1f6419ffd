import { nomenclature, texts } from '../../localization';
import { readCookie } from '../../shell/helpers/cookies';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import {
  type EssentialsStep,
  getCurrentParams,
  getInitialView,
  type LoginSpecificService,
  LoginViews,
  PatientLoginSpecificService,
  type SignInServices,
  type SignInView,
  useEssentialsConfig,
  type ViewEntry,
} from '../../signin';
import { closeOverlays } from '../../toolkit';
import { lend } from './lend';

type ExistingAccount = Parameters<SignInServices['accountViews']['getExistingAccountView']>[0];
type EntryById = Omit<ViewEntry, 'view'> & { view: Parameters<SignInServices['navigation']['find']>[0] };

/** The page's services as one object, as scripts of editions know them. */
function publicLoginService(services: SignInServices) {
  const { accounts, app, checks, handOver, languageService, loginService, messages, navigation, outsidePages } =
    services;
  const { page, partnerSignIn, privateKeys, reports, server, terms, visitor } = services;
  return {
    isMobileApp: page.isNativeShell,
    url: server.url,
    viewsById: navigation.viewsById,
    get specificService() {
      return services.specificService;
    },
    get email() {
      return visitor.email;
    },
    get name() {
      return visitor.name;
    },
    get loggedVemoData() {
      return visitor.loggedVemoData;
    },
    get loggedUserId() {
      return visitor.loggedUserId;
    },
    get userAccepted() {
      return terms.userAccepted;
    },
    get userLanguage() {
      return languageService.userLanguage;
    },
    set userLanguage(id) {
      languageService.userLanguage = id;
    },
    get userLanguageName() {
      return languageService.userLanguageName;
    },
    ...lend(visitor, 'updateEmail', 'updatePassword', 'updateCode', 'getInitials'),
    ...lend(visitor, 'getResetAccountId', 'setResetAccountId', 'updateFamilyInvitation', 'getFamilyInvitationData'),
    ...lend(checks, 'validateEmail', 'validatePassword'),
    ...lend(loginService, 'loginWithCredentials', 'forgotPassword', 'resetPassword', 'loginAnonymously', 'loginSAML'),
    ...lend(loginService, 'loginGoogle', 'loginFacebook', 'loginApple', 'loginWithSocialProvider', 'navigateToMain'),
    ...lend(partnerSignIn, 'getSAMLUserData', 'tryLoginWithOrdavio'),
    ...lend(accounts, 'checkAmazonAccount', 'checkSAMLAccount', 'emailCodeVerification', 'verifyEmail'),
    ...lend(accounts, 'getEmailByVerificationCode'),
    ...lend(server, 'sendRequest'),
    ...lend(messages, 'showError', 'showMessage'),
    ...lend(reports, 'trackLoginEvent'),
    ...lend(terms, 'markTermsAccepted', 'navigateToAcceptTerms'),
    ...lend(handOver, 'storeLoginVemoData', 'onBeforeRedirectToHome', 'redirectToHome', 'getWebLocation'),
    ...lend(languageService, 'changeLanguage'),
    ...lend(outsidePages, 'openTermsAndConditions', 'openPrivacyPolicy', 'goToVemoraSite', 'openOtherApp'),
    ...lend(navigation, 'navigateBack', 'navigateToLoginMain', 'navigateToSignUp'),
    navigateToFoundExistingAccount: async (account: ExistingAccount) =>
      navigation.navigate(await services.accountViews.getExistingAccountView(account)),
    navigate: ({ view, ...entry }: EntryById) => navigation.navigate({ ...entry, view: navigation.find(view) }),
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
  };
}

/** What an edition's script may define before the page starts, in place of our own. */
interface EditionPage {
  createLoginSpecificService?(loginService: ReturnType<typeof publicLoginService>): LoginSpecificService;
  AccountViewsFactory?: { createEssentialsView?(): EssentialsStep };
}

/** Gives the page the names that scripts of editions use, and takes over what they have brought. */
export function publishSignInNames(services: SignInServices): void {
  const edition = globalThis as EditionPage;
  const loginService = publicLoginService(services);
  services.specificService =
    edition.createLoginSpecificService?.(loginService) ?? new PatientLoginSpecificService(services);
  const createEssentials = edition.AccountViewsFactory?.createEssentialsView;
  if (createEssentials)
    services.accountViews.createEssentialsView = async () => ({
      view: services.navigation.find(LoginViews.essentials) as SignInView<EssentialsStep>,
      viewModel: createEssentials(),
    });

  const { accountViews, languageService, privateKeys, reports, server, signUp, visitor } = services;
  Object.assign(globalThis, {
    vemo: {
      loginService,
      get mfaController() {
        return services.mfaController;
      },
      getUserPrivateData: () => privateKeys.read(),
    },
    SITE_ROOT: server.url,
    API_ROOT: '/api/v1/',
    $local: texts,
    nomenclature,
    LoginViews,
    AccountViewsFactory: accountViews,
    WhiteLabelEventEmitter,
    languageNames: Object.fromEntries(languageService.languages.map(({ id, text }) => [id, text])),
    ...lend(reports, 'trackError'),
    ...lend(visitor, 'getFeatureFlag'),
    getSignUpService: () => signUp.current,
    resetSignUpService: () => signUp.reset(),
    closeModal: () => closeOverlays(),
    continueAnonymous: () => {
      closeOverlays();
      return services.loginService.loginAnonymously();
    },
    useEssentialsConfig,
    readCookie,
  });
}
