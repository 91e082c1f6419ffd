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

/** Module of the section "calendars", where patients book appointments. */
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

  /** Opens the page on which the patient begins to book an appointment, before a doctor is chosen. */
  openStartPage(): void {
    const { ordavioHelper, sectionService, user } = this.services;
    const { calendarCountry } = user.customData;
    if (config.ordavioInApp) sectionService.goToSection('calendars');
    // The partner has a site for each country, so no page is opened if the patient's country isn't known.
    else if (calendarCountry) ordavioHelper.openOrdavioPage('', calendarCountry);
  }

  /** Opens a doctor's page on the booking partner's site. */
  openBookingUrl(address: string): void {
    const url = /^https?:\/\//i.test(address) ? address : `https://${address}`;
    if (config.ordavioInApp) this.openBookingPath(`${parseAddress(url)?.pathname ?? '/'}?book=1`);
    else this.services.ordavioHelper.openOrdavioUrl(url);
  }

  openBookingPath(path: string): void {
    this.#open(openBookingView, { name: texts.bookAppointmentTitle, startUrl: path });
  }

  /** Opens the page of an appointment. `country` is the country of the partner's site on which the appointment was
   *  booked. */
  manageAppointment(appointmentId: string, country?: string): void {
    const { ordavioHelper, page } = this.services;
    const path = `/patient/appointments/${encodeURIComponent(appointmentId)}`;
    if (config.ordavioInApp) this.openBookingPath(path);
    // Doesn't use `getRedirectUrlWithPath`, because the phone's browser would then get the patient's private key.
    else if (page.isNativeShell) ordavioHelper.openOrdavioPage(path.slice(1), country);
    else page.openPage(ordavioHelper.getRedirectUrlWithPath(path, country));
  }

  openFavorites(): void {
    if (config.ordavioInApp) this.#open(favoriteDoctorsView, { name: texts.mySpecialists, startUrl: '/favorites' });
  }

  /** Shows the form with the questions before a search for a doctor. Without `formId`, shows the default form. */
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
