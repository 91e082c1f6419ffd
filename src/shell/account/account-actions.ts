import { shallowRef } from 'vue';
import { config } from '../../config';
import { texts } from '../../localization';
import { getUserEmail } from '../helpers/email';
import { asOffline } from '../requests/request-error';
import type { ShellServices } from '../services';
import { stored } from '../storage/keys';
import type { UserData } from '../user/user-data';
import { AccountDataViewModel } from './account-data/account-data-view-model';
import { FeedbackViewModel } from './feedback/feedback-view-model';
import { showLogoutMenu } from './logout-menu';
import { OptionsViewModel } from './options/options-view-model';
import { SignOut } from './sign-out';
import { accountDataView, feedbackView, optionsView } from './views';

export type AccountServices = Pick<
  ShellServices,
  | 'accountActions'
  | 'app'
  | 'dialogs'
  | 'links'
  | 'moduleService'
  | 'navigation'
  | 'page'
  | 'recordSender'
  | 'reports'
  | 'requests'
  | 'server'
  | 'site'
  | 'storageService'
  | 'user'
  | 'userStart'
  | 'viewService'
  | 'webNotifications'
>;

/** Row on the settings screen. Pressing it calls `open`. */
export interface AccountRow {
  group: 'general' | 'about' | 'info' | 'account';
  text: string;
  open(): void;
  /** id of the row's element, for clinics' styles */
  id?: string;
  /** returns whether the row is shown; without this function it always is */
  isShown?(): boolean;
}

/** Change event of an on/off switch in the settings. */
interface SwitchChange {
  checked: boolean;
  sender: { checked: boolean };
}

/** Actions of the user on their account and on the application's settings. Clinics' scripts find these functions on the
 *  module service. */
export class AccountActions {
  /** Rows of the settings. A feature adds its own with `accountActions.accountRows.push({ group, text, open })`. */
  readonly accountRows: AccountRow[] = [
    { group: 'about', text: texts.sendFeedback, open: () => this.submitFeedback() },
    { group: 'info', text: texts.accountData, open: () => this.exportPersonalData(), id: 'info-account-data' },
  ];
  readonly #signOut: SignOut;
  /** choice about reminders that is being saved; user data that arrives meanwhile may still contain the old one */
  readonly #reminders = shallowRef<{ areOn: boolean }>();

  constructor(private readonly services: AccountServices) {
    this.#signOut = new SignOut(services);
    services.viewService.registerViews([optionsView, feedbackView, accountDataView]);
  }

  showOptions(): void {
    this.services.viewService.navigateToView(optionsView, new OptionsViewModel(this.services));
    void this.setTermsList();
  }

  /** Loads the terms of use into the open settings. */
  async setTermsList(): Promise<void> {
    await this.services.viewService.getViewModel(optionsView)?.loadDocuments();
  }

  submitFeedback(): void {
    const feedback = new FeedbackViewModel(this.services, config.isWhiteLabel ? getUserEmail() : '');
    this.services.viewService.navigateToView(feedbackView, feedback);
  }

  exportPersonalData(event?: Event): void {
    event?.preventDefault();
    this.services.viewService.navigateToView(accountDataView, new AccountDataViewModel(this.services));
  }

  goToTermsAndCond(event?: Event): void {
    event?.preventDefault();
    this.services.links.openLink(config.clientConfig.termsLink());
  }

  goToPrivacyPolicy(event?: Event): void {
    event?.preventDefault();
    this.services.links.openLink(config.clientConfig.privacyPolicyLink());
  }

  async changeLanguage(select: { value: string }): Promise<void> {
    const { navigation, viewService } = this.services;
    const language = select.value;
    // Lets the user first end a call or save entries, because a new language reloads the page.
    if (viewService.holdEnd(() => void this.changeLanguage(Object.assign(select, { value: language })))) {
      select.value = texts._language;
      return;
    }
    const change = this.#changeLanguage(language);
    await navigation.guardSlowPromise(change);
    if (!(await change)) select.value = texts._language;
  }

  get sendsNotifications(): boolean {
    return this.#reminders.value?.areOn ?? this.services.user.sendNotifications ?? false;
  }

  /** Saves the new state of the switch for notifications. If the service doesn't save it, the switch is set back. */
  async switchSendNotifications({ checked, sender }: SwitchChange): Promise<void> {
    const { dialogs, requests, site, user } = this.services;
    if (dialogs.checkForOffline()) {
      sender.checked = !checked;
      return;
    }
    const choice = { areOn: checked };
    this.#reminders.value = choice;
    try {
      const body = { sendNotifications: checked };
      const send = () => requests.postJSON(`${site.apiRoot}notifications`, body, { reply: 'text' });
      await this.#change('sendNotifications', checked, send);
      user.sendNotifications = checked;
      stored.sendNotifications.write(checked);
    } catch (error) {
      void dialogs.showMessage(asOffline(error));
    }
    if (this.#reminders.value === choice) this.#reminders.value = undefined;
    sender.checked = this.sendsNotifications;
  }

  /** Opens the sign-in page, where an anonymous user can create an account. */
  login(): void {
    this.services.site.redirectToLogin(true);
  }

  /** Signs the user out. Without `force`, the user is asked first if this would end a call or lose unsaved entries. */
  logout(force = false): Promise<void> {
    return this.#signOut.start(force);
  }

  logoutNative(): Promise<void> {
    return this.#signOut.leavePhone();
  }

  logoutWeb(): Promise<void> {
    return this.#signOut.leaveWeb();
  }

  /** Shows the sign-out menu that some sites have on the page. */
  async prepareLogoutMenu(): Promise<void> {
    await showLogoutMenu(this.services);
  }

  /** Hides all controls that change data, for a user with read-only access. This is done with a class on the page, so
   *  that it also works in views that open later. */
  prepareReadOnlyMode(): void {
    document.documentElement.classList.toggle('is-read-only', this.services.user.customData.isReadOnly ?? false);
  }

  /** Reloads the page, which then reads the user's data from the service again. */
  reload(): void {
    stored.refreshData.write(true);
    this.services.page.reload();
  }

  /** Saves the language and opens the page in that language. Resolves with whether the language was saved. */
  async #changeLanguage(language: string): Promise<boolean> {
    const { dialogs, page, requests } = this.services;
    try {
      const send = () => requests.postJSON<boolean>(`language/${language}`);
      const isSaved = Boolean(await this.#change('language', language, send));
      if (isSaved) this.#openPageIn(language);
      else if (!page.isNativeShell) void dialogs.showMessage(texts.offlineModeMessage);
      return isSaved;
    } catch (error) {
      void dialogs.showMessage(asOffline(error));
      return false;
    }
  }

  /** Opens the page in the new language. On the web, a reload is enough, because the service has saved the language. */
  #openPageIn(language: string): void {
    const { page } = this.services;
    if (page.isNativeShell) {
      stored.language.write(language);
      page.replacePage(location.href.replace(`.${texts._language}.`, `.${language}.`));
    } else page.reload();
  }

  /** Changes the field `about` of the user data to `what`. After a lost reply, `find` checks whether it was saved. */
  #change<Name extends keyof UserData>(about: Name, what: UserData[Name], send: () => Promise<unknown>) {
    const find = async () => (await this.services.user.getRefreshPromise())?.[about] === what || undefined;
    return this.services.recordSender.change({ about, what: { [about]: what }, send, find });
  }
}
