import { config } from '../../config';
import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { parseAddress } from '../../toolkit/parse-address';
import type { HomeForms } from '../forms/home-forms';
import type { PageOptions } from '../page/ordavio-page-view-model';
import { calendarsView, favoriteDoctorsView, openBookingView } from '../views';
import { PartnerSectionModule } from './partner-section-module';

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    calendars: CalendarsModule;
  }
}

/** The section "calendars", where appointments are booked, and the ways into the booking partner's pages from elsewhere.
 *  They open inside the application where the edition has it so, else as a site of their own. */
export class CalendarsModule extends PartnerSectionModule {
  protected readonly view = calendarsView;
  protected readonly start = {
    name: texts.bookAppointmentTitle,
    startUrl: '',
    homeUrl: '/',
    persistentSection: 'calendars',
  } as const;

  #forms?: HomeForms;

  constructor(services: Services) {
    super(services);
    services.viewService.registerViews([calendarsView, openBookingView, favoriteDoctorsView]);
  }

  /** Where a booking begins that isn't with a certain doctor. */
  openStartPage(): void {
    const { ordavioHelper, sectionService, user } = this.services;
    const { calendarCountry } = user.customData;
    if (config.ordavioInApp) sectionService.goToSection('calendars');
    else if (calendarCountry) ordavioHelper.openOrdavioPage('', calendarCountry);
  }

  /** `address` is a doctor's own page at the partner. */
  openBookingUrl(address: string): void {
    const url = /^https?:\/\//i.test(address) ? address : `https://${address}`;
    if (config.ordavioInApp) this.openBookingPath(`${parseAddress(url)?.pathname ?? '/'}?book=1`);
    else this.services.ordavioHelper.openOrdavioUrl(url);
  }

  openBookingPath(path: string): void {
    this.#open(openBookingView, { name: texts.bookAppointmentTitle, startUrl: path });
  }

  /** `country` is that of the partner's site where it was booked. */
  manageAppointment(appointmentId: string, country?: string): void {
    const { ordavioHelper, page } = this.services;
    const path = `/patient/appointments/${encodeURIComponent(appointmentId)}`;
    if (config.ordavioInApp) this.openBookingPath(path);
    // The phone's browser gets a key that works once, and never the patient's own.
    else if (page.isNativeShell) ordavioHelper.openOrdavioPage(path.slice(1), country);
    else page.openPage(ordavioHelper.getRedirectUrlWithPath(path, country));
  }

  openFavorites(): void {
    if (config.ordavioInApp) this.#open(favoriteDoctorsView, { name: texts.mySpecialists, startUrl: '/favorites' });
  }

  /** Asks what the service wants to know before a search; without an id by its usual form. */
  async showSearchForm(formId?: string): Promise<void> {
    await (await this.homeForms()).show(formId);
  }

  async homeForms(): Promise<HomeForms> {
    const { HomeForms } = await import('../forms/home-forms');
    this.#forms ??= new HomeForms(this.services);
    return this.#forms;
  }

  reload(): void {
    this.page?.reloadOrdavio();
  }

  #open(view: typeof openBookingView, options: PageOptions): void {
    this.services.viewService.navigateToView(view, () => this.createPage(options));
  }
}
