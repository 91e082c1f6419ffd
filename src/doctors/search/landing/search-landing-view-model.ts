import { fillFirstScreen, isPageSeen, untilLineIsFree } from '../../../shell/helpers/later';
import { RequestError } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import type { SpecialtyOption } from '../../model/directory-search';
import { leaveIsolation, readIsolation } from '../filters/isolation';
import type { DoctorSearchFilter, Option } from '../model/search-filter';
import { countryOptions } from '../model/search-options';
import { SearchViews } from '../views';
import { featuredSpecialties } from './featured-specialties';

declare module '../../../shell/user/user-data' {
  interface CustomData {
    /** true if the patient can book appointments with the booking partner */
    calendarVisible?: boolean;
  }
}

interface LandingEvents {
  openHelp: object;
  findVerifiedDoctor: Pick<DoctorSearchFilter, 'doctorSpecialty'>;
}

/** View model of the search's start screen, with the most popular specialties and a way to all others. */
export class SearchLandingViewModel extends ViewModel<LandingEvents> {
  allCountries: Option[] = [];
  selectedCountry?: Option;
  doctorSpecialties: SpecialtyOption[] = [];
  /** true if the directory has doctors in this country */
  countryHasDoctors = false;
  isIsolatedMode = false;
  isolationName = '';
  loadingLocationData = false;
  loadingError = false;
  dataLoaded = false;
  #isFollowing = false;

  constructor(private readonly services: Services) {
    super();
    this.refreshIsolationState();
    services.moduleService.getModuleByName('search')?.bindSearchEvents(this);
  }

  get ordavioAvailable(): boolean {
    return Boolean(this.services.user.customData.calendarVisible);
  }

  /** True until the directory has loaded, or has failed to load. */
  get isWaiting(): boolean {
    return this.loadingLocationData || !(this.dataLoaded || this.loadingError);
  }

  /** Loads the directory as soon as the page is visible. `fillFirstScreen` delays requests for later screens until the
   *  directory has loaded. */
  async onViewShown(): Promise<void> {
    const filling = isPageSeen.then(() => this.#fill());
    fillFirstScreen(filling);
    await filling;
    if (this.dataLoaded) await this.#fetchSearch();
  }

  async loadLocationData(): Promise<void> {
    this.loadingLocationData = true;
    this.loadingError = false;
    try {
      await this.services.featureParts.ready('directory');
      this.#followCountry();
      await this.services.verifiedDoctorService.loadLocationData();
      this.allCountries = countryOptions();
      this.#showCountry();
      this.dataLoaded = true;
    } catch (error) {
      this.loadingError = true;
      // `verifiedDoctorService` has already reported failed requests.
      if (!(error instanceof RequestError)) this.services.reports.trackError(error);
    }
    this.loadingLocationData = false;
  }

  async reloadLocationData(): Promise<void> {
    await this.services.featureParts.ready('directory');
    this.services.verifiedDoctorService.clearLocationData();
    await this.loadLocationData();
  }

  /** In "isolated mode", the search finds only one clinic's doctors. A doctor's link can turn this mode on or off, and
   *  the patient can leave it. After each of these changes, this function updates the mode and the clinic's name. */
  refreshIsolationState(): void {
    Object.assign(this, readIsolation());
  }

  shouldShowRemoveIsolation(): boolean {
    return this.isIsolatedMode && this.services.page.isNativeShell;
  }

  async removeIsolation(): Promise<void> {
    await leaveIsolation(this.services);
  }

  async onOpenHelp(): Promise<void> {
    await this.services.navigation.delayHandler();
    this.trigger('openHelp', {});
  }

  async onFindDoctor(): Promise<void> {
    await this.services.navigation.delayHandler();
    this.#find({}, 'searchAll');
  }

  /** Opens the search and moves the focus to its name field. `findBox` returns that field once it exists. */
  onFindDoctorByName(findBox: () => HTMLElement | null): void {
    this.#find({}, 'searchAll');
    void this.services.navigation.delayHandlerWithFocus(findBox);
  }

  async onFindDoctorBySpecialty(specialty: SpecialtyOption['value']): Promise<void> {
    await this.services.navigation.delayHandler();
    this.#findBySpecialty(specialty);
  }

  /** Shows all specialties. The list stays open behind the search, so that "Back" leads to the other specialties. */
  showAllSpecialties(): void {
    const { verifiedDoctorService, viewService } = this.services;
    viewService.navigateToView(SearchViews.specialtyFilterAll, async () => {
      const { SpecialtyFilterViewModel } = await import('../filters/specialty-filter-view-model');
      const picker = new SpecialtyFilterViewModel({}, verifiedDoctorService.getAvailableSpecialties());
      picker.bind('done', ({ filter }) => this.#findBySpecialty(filter.doctorSpecialty));
      return picker;
    });
  }

  onCountryChange(country: string): void {
    this.services.verifiedDoctorService.setCurrentCountry(country);
    this.#showCountry();
  }

  onRetry(): Promise<void> {
    return this.loadLocationData();
  }

  onOpenOrdavio(): void {
    this.services.moduleService.getModuleByName('calendars')?.openStartPage();
  }

  async #fill(): Promise<void> {
    if (this.dataLoaded || this.loadingLocationData || this.loadingError) return;
    await this.loadLocationData();
  }

  /** Prefetches the search, because most patients open it next. If that fails, it is loaded when it is opened. */
  async #fetchSearch(): Promise<void> {
    await untilLineIsFree();
    await this.services.moduleService
      .getModuleByName('search')
      ?.prepareSearch()
      .catch(() => {});
  }

  #findBySpecialty(doctorSpecialty: SpecialtyOption['value']): void {
    this.#find({ doctorSpecialty }, `searchSpecialty - ${doctorSpecialty}`);
  }

  #find(filter: LandingEvents['findVerifiedDoctor'], label: string): void {
    this.trigger('findVerifiedDoctor', filter);
    this.services.reports.trackEvent('findDoctor', 'Open', label);
  }

  /** Updates the screen when another screen has changed the country, or when the directory was read again. */
  #followCountry(): void {
    if (this.#isFollowing) return;
    this.#isFollowing = true;
    const { verifiedDoctorService } = this.services;
    for (const name of ['currentCountryChange', 'currentCountryInit'] as const)
      this.track(() => verifiedDoctorService.bind(name, () => this.#showCountry()));
  }

  #showCountry(): void {
    const { verifiedDoctorService } = this.services;
    const country = verifiedDoctorService.getCurrentCountry();
    this.selectedCountry = this.allCountries.find(({ value }) => value === country) ?? this.selectedCountry;
    this.countryHasDoctors = verifiedDoctorService.hasDoctors;
    this.doctorSpecialties = featuredSpecialties(verifiedDoctorService.specialtiesOf());
  }
}
