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
    /** The booking platform is offered. */
    calendarVisible?: boolean;
  }
}

interface LandingEvents {
  openHelp: object;
  findVerifiedDoctor: Pick<DoctorSearchFilter, 'doctorSpecialty'>;
}

/** Where the search begins: the specialties that most look for, and the ways to all others. */
export class SearchLandingViewModel extends ViewModel<LandingEvents> {
  allCountries: Option[] = [];
  selectedCountry?: Option;
  doctorSpecialties: SpecialtyOption[] = [];
  /** Somebody is listed in the country. */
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

  /** Nobody knows yet what the country has. */
  get isWaiting(): boolean {
    return this.loadingLocationData || !(this.dataLoaded || this.loadingError);
  }

  /** The page is seen before the directory is there, but nothing else comes before that. */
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
      // The directory's own failures are reported already.
      if (!(error instanceof RequestError)) this.services.reports.trackError(error);
    }
    this.loadingLocationData = false;
  }

  async reloadLocationData(): Promise<void> {
    await this.services.featureParts.ready('directory');
    this.services.verifiedDoctorService.clearLocationData();
    await this.loadLocationData();
  }

  /** Another way into the application may have led into a clinic, or out of it. */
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

  /** `findBox` answers the search's own box, once it is there. */
  onFindDoctorByName(findBox: () => HTMLElement | null): void {
    this.#find({}, 'searchAll');
    void this.services.navigation.delayHandlerWithFocus(findBox);
  }

  async onFindDoctorBySpecialty(specialty: SpecialtyOption['value']): Promise<void> {
    await this.services.navigation.delayHandler();
    this.#findBySpecialty(specialty);
  }

  /** The list stays open behind the search, so that one step back leads to the other specialties. */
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

  /** Most go on from here. Who opens a search whose files didn't come fetches them then. */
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

  /** The search itself offers other countries as well, and what a country has may be read anew. */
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
