/*
 * Builds the object through which the services of the sign-in page reach each other. It starts
 * with the application, the native shell, the key store and the page functions, and the rest is
 * assigned one by one. Nearly all constructors get this same object while it is still being
 * filled. So a service that a constructor reads at once must be assigned above it, while one that
 * is read later, inside a method, may follow below.
 */
import { texts } from '../../localization';
import { createNativeShell } from '../../platform/native-shell';
import type { PrivateKeyStore } from '../../platform/private-key/private-key-store';
import { AppRequestReader } from '../../shell/links/app-request-reader';
import { Links } from '../../shell/links/links';
import { Application } from '../../toolkit';
import { HandOver } from '../flows/hand-over';
import { Identity } from '../flows/identity';
import { LoginService } from '../flows/login-service';
import { PartnerSignIn } from '../flows/partner-sign-in';
import { Visitor } from '../flows/visitor';
import { EntryChecks } from '../page/entry-checks';
import { LanguageService } from '../page/language-service';
import { Messages } from '../page/messages';
import { OutsidePages } from '../page/outside-pages';
import { SignInReports } from '../page/sign-in-reports';
import { Accounts } from '../server/accounts';
import { SignInServer } from '../server/sign-in-server';
import { createSignInServices, type SignInServices } from '../services';
import { AccountViews } from '../sign-up/account-views';
import { SignUp } from '../sign-up/sign-up-service';
import { TermsAcceptance } from '../terms/terms-acceptance';
import { SignInNavigation } from '../views/sign-in-navigation';

/** Creates all services except `specificService`. That one is created afterwards, because a clinic's script may supply
 *  its own, which needs the other services. */
export function createPageServices(privateKeys: PrivateKeyStore): SignInServices {
  // Created first, because `isNativeShell` below is read from it once and keeps that value.
  const nativeShell = createNativeShell();
  const services = createSignInServices({
    app: new Application(),
    nativeShell,
    privateKeys,
    page: {
      isNativeShell: nativeShell.isPresent,
      // `assign` adds an entry to the browser's history, so the user can step back to this page.
      // `replacePage` overwrites the entry, so they can't.
      openPage: (address) => location.assign(address),
      replacePage: (address) => location.replace(address),
    },
  });
  services.app.loader.label = texts.loading;
  // Takes no `services`, unlike the classes below, so it doesn't depend on what has been assigned
  // so far.
  services.server = new SignInServer();
  services.reports = new SignInReports(services);
  services.messages = new Messages(services);
  services.links = new Links(services);
  services.appRequests = new AppRequestReader(services);
  services.outsidePages = new OutsidePages(services);
  services.languageService = new LanguageService(services);
  services.checks = new EntryChecks(services);
  services.navigation = new SignInNavigation(services);
  services.accounts = new Accounts(services);
  services.identity = new Identity(services);
  services.signUp = new SignUp(services);
  services.visitor = new Visitor(services);
  services.accountViews = new AccountViews(services);
  services.terms = new TermsAcceptance(services);
  services.handOver = new HandOver(services);
  services.loginService = new LoginService(services);
  services.partnerSignIn = new PartnerSignIn(services);
  return services;
}
