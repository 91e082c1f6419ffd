import { markRaw } from 'vue';
import type { NativeShell } from '../platform/native-shell';
import type { PrivateKeyStore } from '../platform/private-key/private-key-store';
import type { AppRequestReader } from '../shell/links/app-request-reader';
import type { Links } from '../shell/links/links';
import type { PageFacts } from '../shell/page-facts';
import type { Application } from '../toolkit';
import type { HandOver } from './flows/hand-over';
import type { Identity } from './flows/identity';
import type { LoginService } from './flows/login-service';
import type { PartnerSignIn } from './flows/partner-sign-in';
import type { Visitor } from './flows/visitor';
import type { EntryChecks } from './page/entry-checks';
import type { LanguageService } from './page/language-service';
import type { Messages } from './page/messages';
import type { OutsidePages } from './page/outside-pages';
import type { SignInReports } from './page/sign-in-reports';
import type { Accounts } from './server/accounts';
import type { SignInServer } from './server/sign-in-server';
import type { AccountViews } from './sign-up/account-views';
import type { SignUp } from './sign-up/sign-up-service';
import type { LoginSpecificService } from './specific/login-specific-service';
import type { TermsAcceptance } from './terms/terms-acceptance';
import type { SignInNavigation } from './views/sign-in-navigation';

/** All services of the sign-in page by name. Groups of screens can add their own by `declare module`. */
export interface SignInServices {
  app: Application;
  page: Pick<PageFacts, 'isNativeShell' | 'openPage' | 'replacePage'>;
  nativeShell: NativeShell;
  links: Links;
  appRequests: AppRequestReader;
  privateKeys: PrivateKeyStore;
  reports: SignInReports;
  messages: Messages;
  navigation: SignInNavigation;
  outsidePages: OutsidePages;
  languageService: LanguageService;
  checks: EntryChecks;
  /** client of our own service */
  server: SignInServer;
  accounts: Accounts;
  /** client of the hosted identity service, loaded when it is first needed */
  identity: Identity;
  visitor: Visitor;
  signUp: SignUp;
  accountViews: AccountViews;
  terms: TermsAcceptance;
  loginService: LoginService;
  partnerSignIn: PartnerSignIn;
  handOver: HandOver;
  specificService: LoginSpecificService;
}

export const createSignInServices = (first: Partial<SignInServices>): SignInServices =>
  markRaw({ ...first } as SignInServices);

type Fakes = { [Name in keyof SignInServices]?: Partial<SignInServices[Name]> };

/** Returns services for a test. Each service has only the functions and properties that the test needs. */
export const fakeSignInServices = (fakes: Fakes): SignInServices => markRaw(fakes) as SignInServices;
