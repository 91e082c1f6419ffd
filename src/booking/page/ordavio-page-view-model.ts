import { texts } from '../../localization';
import type { ThreadRecord } from '../../messages';
import type { SectionChange } from '../../shell/navigation/section-service';
import type { Services } from '../../shell/services';
import { BACK, ViewModel } from '../../toolkit';
import type { OrdavioPageMessage, PageMessageName } from '../model/page-message';
import { openPage } from '../open-page';
import { NewAppointment } from './new-appointment';
import { PageRequests } from './page-requests';
import { headerOf } from './page-title';

export interface PageOptions {
  /** name of the view for screen readers */
  name: string;
  /** path of the page that opens first on the partner's site; empty for the home page */
  startUrl: string;
  /** Section that has this page as its first view. The page then stays open when the user changes to another
   *  section. */
  persistentSection?: 'calendars' | 'appointments';
  /** path of the section's first page */
  homeUrl?: string;
}

/** Time-out in milliseconds until a page sends its first message. */
const PATIENCE = 10_000;
const PATIENCE_ONCE_LOADING = 5000;
/** Number of times that an expired session is renewed before the patient sees an error. */
const MOST_RENEWALS = 2;

const CONFIRMED = '/booking/confirmed';
/** path of a single appointment's page */
const APPOINTMENT = /^\/patient\/appointments\/[^/]+$/;

type Answers = { [Name in PageMessageName]: (message: OrdavioPageMessage<Name>) => unknown };

/** View model of a page of the booking partner. It reacts to messages from the frame, but never sends any. */
export class OrdavioPageViewModel extends ViewModel {
  /** address of the frame. It contains the patient's private key, so it must never be reported. */
  url = '';
  /** true if the view has a header */
  showBack: boolean;
  showBackArrow: boolean;
  title = '';
  showContent = false;
  showFailed = false;
  /** error message for the patient */
  problem = '';
  /** true if the partner's page has no previous page to go back to */
  isStartPage = true;
  failedRetries = 0;
  lastUrl?: string;
  needsRefresh = false;
  /** true if going back in the browser's history no longer leads to the partner's previous pages */
  backNavigationBroken = false;
  unauthorizedRedirect = false;
  navigateBackFromError = false;
  /** path of the page shown */
  #path = '';
  /** true after a time-out. The page may still load. */
  #isOverdue = false;
  #isTelling = false;
  #isLeft = false;
  #failure?: ReturnType<typeof setTimeout>;
  readonly #requests: PageRequests;
  readonly #booked: NewAppointment;

  readonly #answers: Answers = {
    ordavioLoading: () => this.#expectNews(PATIENCE_ONCE_LOADING),
    ordavioWillUnload: () => {
      this.showContent = false;
      this.#expectNews();
    },
    ordavioLoaded: ({ url = '' }) => this.#onLoaded(url),
    ordavioNotAuthorized: () => this.#renewSession(),
    ordavioError: ({ error }) => this.#tellError(error || texts.serverErrorMessage),
    ordavioBookingCompleted: () => this.#tellSuccess(),
    ordavioPaymentRequested: (message) => this.#requests.pay(message),
    ordavioGoogleCalendar: ({ url }) => openPage(this.#services, url),
    ordavioViewConsultation: ({ url }) => {
      this.needsRefresh = true;
      return this.#requests.openConversation(url);
    },
    ordavioSendMessage: ({ url }) => this.#requests.writeToDoctor(url),
    ordavioStartOver: () => this.#services.moduleService.getModuleByName('calendars')?.showSearchForm(),
  };

  readonly #services: Services;

  constructor(
    services: Services,
    readonly options: PageOptions,
  ) {
    super();
    this.#services = services;
    this.#requests = new PageRequests(services);
    this.#booked = new NewAppointment(services);
    // Shows the back button at once, so that the user can leave even while the partner's page is still loading. The
    // first page of a section has no earlier view to go back to, so it starts without the button.
    this.showBack = !options.persistentSection;
    this.showBackArrow = this.showBack;
    this.#load();
    this.track(() => () => this.#leave());
    this.track(() => services.sectionService.bind('sectionChanged', (change) => this.#onSectionChange(change)));
    if (options.persistentSection === 'calendars') this.track(() => this.#followProfile());
    // If the code for conversations can't be loaded, the page works, but doesn't follow changes of appointments.
    this.#followAppointments().catch(() => {});
  }

  onViewShown(): void {
    if (!this.showContent && !this.showFailed) this.#expectNews();
  }

  /** Returns whether a cover with a spinner hides the frame, because the page hasn't loaded yet. */
  shouldShowHidingLayer(): boolean {
    return !this.showContent && !this.showFailed;
  }

  onPageMessage(message: OrdavioPageMessage): void {
    if (this.#isLeft) return;
    if (message.message === 'ordavioLoading') this.isStartPage = Boolean(message.start);
    clearTimeout(this.#failure);
    if (this.#isOverdue && message.message === 'ordavioLoaded') this.showFailed = false;
    if (this.showFailed || this.#isPartOfError(message.message)) return;
    this.lastUrl = 'url' in message ? message.url : undefined;
    void (this.#answers[message.message] as (message: OrdavioPageMessage) => unknown)(message);
  }

  /** Handles the back button in the header. */
  navigateBack(): void {
    const { navigation, viewService } = this.#services;
    // Closes the whole view. A single step back could end at an entry of the browser's history that the frame has
    // added.
    if (!this.options.persistentSection && (this.isStartPage || this.showFailed)) viewService.leave(this);
    else if (this.showFailed || this.backNavigationBroken) this.onReload();
    else navigation.navigate(BACK);
  }

  onBackButton(): boolean {
    const isThere = this.showBack && this.showBackArrow;
    if (isThere) this.navigateBack();
    return isThere;
  }

  onReload(): void {
    this.#load();
  }

  reloadOrdavio(): void {
    this.needsRefresh = true;
    this.tryRefresh();
  }

  tryRefresh(): void {
    if (this.needsRefresh) {
      this.showBack = false;
      this.#load();
    } else this.backNavigationBroken = this.showBack && this.showBackArrow;
  }

  /** Reloads the page, because its data may have changed. Does nothing while the page is loading, or while the patient
   *  may be filling it in. */
  readAgain(): void {
    const { persistentSection, startUrl } = this.options;
    // On these pages, the patient has nothing to fill in that a reload could lose.
    const isQuiet = this.#path === startUrl || APPOINTMENT.test(this.#path);
    if (this.showFailed) this.#load();
    // After a reload, the back button no longer knows the previous pages. With `persistentSection`, it opens `startUrl`
    // instead. Without it, the back button closes the view. So only a page on which it does that anyway is reloaded
    // (`isStartPage`).
    else if (this.showContent && isQuiet && (persistentSection || this.isStartPage)) this.#load(this.#path);
  }

  /** Loads a page in a new frame. The current time makes the address unique, and each new address gets a new frame. */
  #load(path = this.options.startUrl): void {
    const { ordavioHelper, site, verifiedDoctorService } = this.#services;
    const country = verifiedDoctorService.getCurrentCountry();
    this.showContent = false;
    this.showFailed = false;
    this.needsRefresh = false;
    // The new frame has no previous pages. So if `path` isn't `startUrl`, a step back in the browser's history doesn't
    // lead to the page at `startUrl`.
    this.backNavigationBroken = path !== this.options.startUrl;
    this.navigateBackFromError = false;
    this.url = `${ordavioHelper.getRedirectUrlWithPath(path, country, true)}&timestamp=${Date.now()}`;
    this.#followTabStrip();
    if (site.isOnLine()) this.#expectNews();
    else this.#fail();
  }

  #expectNews(patience = PATIENCE): void {
    clearTimeout(this.#failure);
    this.#failure = setTimeout(() => {
      this.#fail();
      this.#isOverdue = true;
    }, patience);
  }

  #fail(): void {
    clearTimeout(this.#failure);
    this.#isOverdue = false;
    this.problem = this.#services.site.isOnLine() ? texts.unexpectedError : texts.offlineModeMessage;
    this.showFailed = true;
    this.showContent = false;
  }

  #onLoaded(path: string): void {
    this.#path = path;
    if (path !== CONFIRMED) this.#booked.forget();
    Object.assign(this, headerOf(path, this.options.homeUrl));
    this.showContent = true;
    this.#followTabStrip();
    if (!this.unauthorizedRedirect) return;
    this.unauthorizedRedirect = false;
    if (!this.#isElsewhere) void this.#services.dialogs.showMessage(texts.ordavioSessionExpired);
  }

  /** Hides the tabs on a phone while the page's header has a back button. */
  #followTabStrip(): void {
    const { persistentSection } = this.options;
    const view = persistentSection && this.#services.app.viewEngine.find(`#tabstrip-${persistentSection}`);
    if (view) view.hasTabStrip = !(this.showBack && this.showBackArrow);
  }

  #renewSession(): void {
    this.failedRetries++;
    if (this.failedRetries > MOST_RENEWALS) {
      this.failedRetries = 0;
      this.#fail();
    } else {
      this.unauthorizedRedirect = true;
      this.#load();
    }
  }

  /** Handles messages while the frame goes back from an error. Returns true if a message needs no other reaction. */
  #isPartOfError(name: PageMessageName): boolean {
    if (!this.navigateBackFromError) return false;
    if (name === 'ordavioLoading' || name === 'ordavioWillUnload') {
      this.#expectNews();
      return true;
    }
    if (name === 'ordavioError') this.#goBackFromError();
    else this.navigateBackFromError = false;
    return name === 'ordavioError';
  }

  /** Returns whether the patient is in another section, and so shouldn't see messages of this page. */
  get #isElsewhere(): boolean {
    const { persistentSection } = this.options;
    return Boolean(persistentSection) && this.#services.sectionService.currentSection !== persistentSection;
  }

  async #tellError(text: string): Promise<void> {
    // Shows no error message while the patient is in another section, because the page reloads when the patient comes
    // back.
    if (this.#isElsewhere) {
      this.#fail();
      return;
    }
    this.showContent = false;
    this.navigateBackFromError = true;
    await this.#services.dialogs.showMessage(text);
    if (!this.#isLeft && this.navigateBackFromError) this.#goBackFromError();
  }

  #goBackFromError(): void {
    const { app, navigation } = this.#services;
    // The application started with this page, so going back any further would leave the site.
    if (this.isStartPage && app.history.position === 0) {
      this.#fail();
      return;
    }
    this.needsRefresh = this.isStartPage;
    this.#expectNews();
    navigation.navigate(BACK);
  }

  /** Tells the patient that the booking was successful. The partner may report the same booking twice, so a report is
   *  ignored while this message is open. */
  async #tellSuccess(): Promise<void> {
    if (this.#isTelling) return;
    this.#isTelling = true;
    const { activeProfileService, dialogs, profileService } = this.#services;
    // The booking partner books only for the account holder, even if the application shows another family member.
    const [holder] = activeProfileService.hasFamilyMembers() ? await profileService.getAllFamilyMembers() : [];
    const facts = await this.#booked.facts();
    const text = [texts.ordavioAppointmentSuccessful, facts, holder?.displayName].filter(Boolean).join('\n');
    await dialogs.showMessage(text, undefined, { title: texts.appointments });
    this.#isTelling = false;
    if (!this.#isLeft) this.#showAppointment();
  }

  #showAppointment(): void {
    const { moduleService, sectionService, viewService } = this.#services;
    if (sectionService.currentSection === 'appointments' && this.options.persistentSection) {
      this.#load();
      return;
    }
    moduleService.getModuleByName('appointments')?.setPendingRefresh();
    if (this.options.persistentSection) {
      this.needsRefresh = true;
      sectionService.switchToSection('appointments');
    } else {
      this.showContent = false;
      viewService.leave(this);
    }
  }

  /** Marks the page for a reload when the profile changes, because the booking partner fills in its forms from the
   *  profile. */
  #followProfile(): () => void {
    return this.#services.profileService.bind('profileUpdated', ({ serverUpdated }) => {
      if (serverUpdated) this.needsRefresh = true;
    });
  }

  /** Reloads a page that shows appointments when these may have changed, for example after a payment. */
  async #followAppointments(): Promise<void> {
    const { appState, featureParts } = this.#services;
    const { persistentSection, startUrl } = this.options;
    const showsThem = persistentSection === 'appointments' || APPOINTMENT.test(startUrl);
    // Reloads the page when the user returns to the application. This isn't done for the first page of a section
    // (`persistentSection` is set), because the section's module reloads that page.
    if (showsThem && !persistentSection) this.track(() => appState.bind('running', () => this.readAgain()));
    await featureParts.ready('messages');
    if (this.#isLeft) return;
    const appointmentsOf = (thread?: ThreadRecord | null) => JSON.stringify(thread?.originalShare.ordavioAppointments);
    this.track(() =>
      this.#services.messageController.messageService.bind('threadsChanged', ({ item, oldItem }) => {
        this.#booked.note(item, oldItem);
        if (showsThem && !this.#isElsewhere && appointmentsOf(item) !== appointmentsOf(oldItem)) this.readAgain();
      }),
    );
  }

  #onSectionChange({ section }: Pick<SectionChange, 'section'>): void {
    if (section !== this.options.persistentSection || !this.showFailed) return;
    this.failedRetries = 0;
    this.showBack = false;
    this.#load();
  }

  /** Doesn't remove the frame, because removing a visible frame would confuse the history of some browsers. */
  #leave(): void {
    this.#isLeft = true;
    clearTimeout(this.#failure);
  }
}
