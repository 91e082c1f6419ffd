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

/** A row of the settings that leads somewhere. */
export interface AccountRow {
  group: 'general' | 'about' | 'info' | 'account';
  text: string;
  open(): void;
  /** id of its element, for editions that style it */
  id?: string;
  /** always without it */
  isShown?(): boolean;
}

/** A switch of the page. */
interface SwitchChange {
  checked: boolean;
  sender: { checked: boolean };
}

/** What users do with their account and with the application's settings. Scripts of sites find the operations on the
 *  module service. */
export class AccountActions {
  /** A feature adds its own row: `services.accountActions.accountRows.push({ group, text, open })`. */
  readonly accountRows: AccountRow[] = [
    { group: 'about', text: texts.sendFeedback, open: () => this.submitFeedback() },
    { group: 'info', text: texts.accountData, open: () => this.exportPersonalData(), id: 'info-account-data' },
  ];
  readonly #signOut: SignOut;
  /** The last choice, while it is being stored: the user's data may be read meanwhile, and say what was before. */
  readonly #reminders = shallowRef<{ areOn: boolean }>();

  constructor(private readonly services: AccountServices) {
    this.#signOut = new SignOut(services);
    services.viewService.registerViews([optionsView, feedbackView, accountDataView]);
  }

  showOptions(): void {
    this.services.viewService.navigateToView(optionsView, new OptionsViewModel(this.services));
    void this.setTermsList();
  }

  /** Reads the terms that the open settings list. */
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

  /** Takes the control that the language was chosen with. The page starts again, and a call would end with it. */
  async changeLanguage(select: { value: string }): Promise<void> {
    const { navigation, viewService } = this.services;
    const language = select.value;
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

  /** The switch has changed by itself, and changes back when the service doesn't take it. */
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

  /** Gives an anonymous user an account. */
  login(): void {
    this.services.site.redirectToLogin(true);
  }

  /** Without `force` a view with unsaved changes may keep the user here. */
  logout(force = false): Promise<void> {
    return this.#signOut.start(force);
  }

  logoutNative(): Promise<void> {
    return this.#signOut.leavePhone();
  }

  logoutWeb(): Promise<void> {
    return this.#signOut.leaveWeb();
  }

  /** For pages whose site has a menu of its own for it. */
  async prepareLogoutMenu(): Promise<void> {
    await showLogoutMenu(this.services);
  }

  /** Takes away what writes, also from views that open later. */
  prepareReadOnlyMode(): void {
    document.documentElement.classList.toggle('is-read-only', this.services.user.customData.isReadOnly ?? false);
  }

  /** The page starts again with what the service knows now. */
  reload(): void {
    stored.refreshData.write(true);
    this.services.page.reload();
  }

  /** Answers whether the page leaves for the one in that language. */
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

  /** The phone has a page for each language; the site chooses it by itself. */
  #openPageIn(language: string): void {
    const { page } = this.services;
    if (page.isNativeShell) {
      stored.language.write(language);
      page.replacePage(location.href.replace(`.${texts._language}.`, `.${language}.`));
    } else page.reload();
  }

  /** The user's data tell whether it was made. */
  #change<Name extends keyof UserData>(about: Name, what: UserData[Name], send: () => Promise<unknown>) {
    const find = async () => (await this.services.user.getRefreshPromise())?.[about] === what || undefined;
    return this.services.recordSender.change({ about, what: { [about]: what }, send, find });
  }
}
