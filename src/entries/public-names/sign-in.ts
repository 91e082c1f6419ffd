import { nomenclature, parseDate, texts } from '../../localization';
import { addNames } from '../../shell/helpers/add-names';
import { getAppStoreLink } from '../../shell/helpers/app-store';
import { deleteCookie, popCookie, readCookie } from '../../shell/helpers/cookies';
import { hideKeyboard } from '../../shell/helpers/keyboard';
import { checkIosDeviceHasNotch } from '../../shell/helpers/phone-marks';
import { isTestUserMode } from '../../shell/helpers/test-user-mode';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { stored } from '../../shell/storage/keys';
import {
  attempt,
  type LoginSpecificService,
  LoginViews,
  PatientLoginSpecificService,
  type SignInServices,
  useEssentialsConfig,
} from '../../signin';
import { loadEssentials } from '../../signin/essentials';
import { features } from '../../signin/features';
import { askScript, closeOverlays } from '../../toolkit';
import { publicLoginService } from './login-service';
import { publicMfaController } from './mfa-controller';
import { shareMembers } from './share-members';

/** Names that a clinic's script can define before the page starts, to replace our own objects. */
interface EditionPage {
  createLoginSpecificService?(loginService: object): LoginSpecificService;
  AccountViewsFactory?: Partial<SignInServices['accountViews']>;
}

const nothing = () => {};

/** Functions that older scripts and HTML call on every page. */
const helpers = {
  parseDate,
  readCookie,
  deleteCookie,
  popCookie,
  hideKeyboard,
  getStoredVemoraSection: () => stored.vemoraSection.read() ?? '',
  storeVemoraSection: (section: string) => stored.vemoraSection.write(section),
  // The following functions are empty, because our own views do this work by themselves.
  largeHeader: nothing,
  formBeforeShow: nothing,
  initAppBanner: nothing,
  ensureStatusBarOnStart: nothing,
};

/** Publishes the names that clinics' scripts use, and applies what such a script has defined. */
export async function publishSignInNames(services: SignInServices): Promise<void> {
  const edition = globalThis as EditionPage;
  const loginService = publicLoginService(services);
  Object.assign(services.accountViews, edition.AccountViewsFactory);
  // Loads the code of the profile form first, because the clinic's own service may open this form immediately.
  if (edition.createLoginSpecificService) await attempt(services, loadEssentials);
  const own = () => new PatientLoginSpecificService(services);
  services.specificService = askScript(() => edition.createLoginSpecificService?.(loginService) ?? own(), own);

  const { accountViews, appRequests, languageService, links, nativeShell, page } = services;
  const { privateKeys, reports, server, signUp, visitor } = services;
  let mfaController: object | undefined;
  Object.assign(globalThis, helpers, {
    vemo: {
      loginService,
      get mfaController() {
        mfaController ??= services.mfaController && publicMfaController(services, loginService);
        return mfaController;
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
    vemoWhiteEventEmitter: WhiteLabelEventEmitter.Get(),
    languageNames: Object.fromEntries(languageService.languages.map(({ id, text }) => [id, text])),
    trackError: (error: unknown) => reports.trackError(error),
    getFeatureFlag: (name: string) => visitor.getFeatureFlag(name),
    getSignUpService: () => signUp.current,
    resetSignUpService: () => signUp.reset(),
    closeModal: () => closeOverlays(),
    continueAnonymous: () => {
      closeOverlays();
      return services.loginService.loginAnonymously();
    },
    useEssentialsConfig,
    getAppStoreLink: () => getAppStoreLink(nativeShell.device),
    checkIosDeviceHasNotch: () => checkIosDeviceHasNotch(nativeShell),
    isTestUserMode: () => isTestUserMode(page.isNativeShell),
  });
  // Default values of two settings that the site may leave out.
  addNames(globalThis, { isOrdavioLoginStyle: false, isVemoraMdApp: false });
  shareMembers(globalThis, links, 'openLink', 'openLinkSafe');
  shareMembers(globalThis, nativeShell, 'showStatusBar', 'hideStatusBar');
  shareMembers(globalThis, appRequests, 'isAppRequest', 'getAppRequest', 'getAppLinkData');
  publishModels(services);
}

/** Publishes view models as global variables, so that scripts of clinics can use and replace them. `modelName` is the
 *  name of the variable. */
function publishModels({ navigation }: SignInServices): void {
  for (const { id, modelName } of features.flatMap(({ views }) => views))
    if (modelName)
      Object.defineProperty(globalThis, modelName, {
        configurable: true,
        get: () => navigation.getModel(id),
        set: (viewModel: object) => navigation.setModel(id, viewModel),
      });
}
