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
  /** names the view for those who can't see it */
  name: string;
  /** path on the partner's site; empty: its first page */
  startUrl: string;
  /** The page is the first view of this section, and stays when the section is left. */
  persistentSection?: 'calendars' | 'appointments';
  /** path of the section's first page */
  homeUrl?: string;
}

/** milliseconds that a page may take until it says something */
const PATIENCE = 10_000;
const PATIENCE_ONCE_LOADING = 5000;
/** How often a lost session is renewed before the patient hears of it. */
const MOST_RENEWALS = 2;

const CONFIRMED = '/booking/confirmed';
/** the page of a single one */
const APPOINTMENT = /^\/patient\/appointments\/[^/]+$/;

type Answers = { [Name in PageMessageName]: (message: OrdavioPageMessage<Name>) => unknown };

/** A page of the booking partner as a view of the application. It follows what the frame tells, and tells it nothing. */
export class OrdavioPageViewModel extends ViewModel {
  /** of the frame; it holds the patient's key: never report it */
  url = '';
  /** There is a header. */
  showBack: boolean;
  showBackArrow: boolean;
  title = '';
  showContent = false;
  showFailed = false;
  /** what went wrong */
  problem = '';
  /** The partner has nothing to go back to. */
  isStartPage = true;
  failedRetries = 0;
  lastUrl?: string;
  needsRefresh = false;
  /** Steps back lead elsewhere by now. */
  backNavigationBroken = false;
  unauthorizedRedirect = false;
  navigateBackFromError = false;
  /** of the page that is shown */
  #path = '';
  /** It has only taken too long, and may still come. */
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
    // Whoever came from elsewhere can go back there before the partner answers.
    this.showBack = !options.persistentSection;
    this.showBackArrow = this.showBack;
    this.#load();
    this.track(() => () => this.#leave());
    this.track(() => services.sectionService.bind('sectionChanged', (change) => this.#onSectionChange(change)));
    if (options.persistentSection === 'calendars') this.track(() => this.#followProfile());
    // Without that the page is still read again at each return, and a booking is told without its facts.
    this.#followAppointments().catch(() => {});
  }

  onViewShown(): void {
    if (!this.showContent && !this.showFailed) this.#expectNews();
  }

  /** Something lies over the frame as long as it has nothing to show. */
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

  /** The button in the header. */
  navigateBack(): void {
    const { navigation, viewService } = this.#services;
    // The frame may have left steps behind that lead nowhere.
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

  /** The view is shown again. */
  tryRefresh(): void {
    if (this.needsRefresh) {
      this.showBack = false;
      this.#load();
    } else this.backNavigationBroken = this.showBack && this.showBackArrow;
  }

  /** What is shown may have changed meanwhile. Who chooses a time or writes something there is left in peace, and one that
   *  still loads is new anyway. Outside a section nobody loses their steps back either. */
  readAgain(): void {
    const { persistentSection, startUrl } = this.options;
    const isQuiet = this.#path === startUrl || APPOINTMENT.test(this.#path);
    if (this.showFailed) this.#load();
    else if (this.showContent && isQuiet && (persistentSection || this.isStartPage)) this.#load(this.#path);
  }

  /** Each time with another address, so that the page is loaded anew. */
  #load(path = this.options.startUrl): void {
    const { ordavioHelper, site, verifiedDoctorService } = this.#services;
    const country = verifiedDoctorService.getCurrentCountry();
    this.showContent = false;
    this.showFailed = false;
    this.needsRefresh = false;
    // The new frame knows no step before this page.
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

  /** On a phone the way back takes the place of the tabs. */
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

  /** After an error the page goes back by itself, and what it passes on the way isn't news. */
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

  /** The patient needn't hear what happens here. */
  get #isElsewhere(): boolean {
    const { persistentSection } = this.options;
    return Boolean(persistentSection) && this.#services.sectionService.currentSection !== persistentSection;
  }

  async #tellError(text: string): Promise<void> {
    // The page loads anew when they come.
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
    // The application began here: one step further back is another site.
    if (this.isStartPage && app.history.position === 0) {
      this.#fail();
      return;
    }
    this.needsRefresh = this.isStartPage;
    this.#expectNews();
    navigation.navigate(BACK);
  }

  /** The partner may say it twice. */
  async #tellSuccess(): Promise<void> {
    if (this.#isTelling) return;
    this.#isTelling = true;
    const { activeProfileService, dialogs, profileService } = this.#services;
    // The partner knows only the account holder, whoever of the family is shown.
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

  /** The partner fills its forms with what the profile says. */
  #followProfile(): () => void {
    return this.#services.profileService.bind('profileUpdated', ({ serverUpdated }) => {
      if (serverUpdated) this.needsRefresh = true;
    });
  }

  /** The practice, a payment and the patient's other devices change appointments, too. The conversations hear of it. */
  async #followAppointments(): Promise<void> {
    const { appState, featureParts } = this.#services;
    const { persistentSection, startUrl } = this.options;
    const showsThem = persistentSection === 'appointments' || APPOINTMENT.test(startUrl);
    // The module of a section hears of a return by itself.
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

  /** The frame goes with the screen, once that is out of sight: without it some browsers lose count of their steps back. */
  #leave(): void {
    this.#isLeft = true;
    clearTimeout(this.#failure);
  }
}
