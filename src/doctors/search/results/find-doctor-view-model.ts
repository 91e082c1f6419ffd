import { watch } from 'vue';
import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { plainCopy } from '../../../toolkit';
import type { DoctorRecord } from '../../model/doctor-record';
import { DoctorFilterViewModel } from '../filters/doctor-filter-view-model';
import { leaveIsolation } from '../filters/isolation';
import { SpecialtyFilterViewModel } from '../filters/specialty-filter-view-model';
import { ALL, type DoctorSearchFilter, type Option } from '../model/search-filter';
import { SearchViews } from '../views';
import { DoctorSearchTab, type TabFields } from './doctor-search-tab';
import { readLocationPrompt, type StateCode } from './location-prompt';
import { SearchChoices } from './search-choices';
import { clinicQuery, doctorQuery } from './search-query';

interface FindDoctorEvents {
  /** Triggered when the patient has selected a doctor or a clinic. */
  openDoctor: { doctor: DoctorRecord };
  sendCase: object;
  openHelp: object;
}

/** Debounce time for typing, in milliseconds. */
const PAUSE = 300;

/** View model of the search in the directory. A changed filter starts a new search immediately. A typed name starts one
 *  after `PAUSE`. */
export class FindDoctorViewModel extends SearchChoices<FindDoctorEvents> implements TabFields {
  /** fields that are sent with every search, whatever the patient chooses */
  serverFilter?: object = undefined;
  /** from the patient's profile */
  patientType: unknown = undefined;
  /** Limits the search to certain doctors, such as those of certain specialties. This limit comes from the patient's
   *  profile. When a search starts, the state in `patientLocation` is added to it. */
  providerFilter?: object = undefined;

  /** true while the patient is asked for their state; the search starts after the answer */
  confirmLocationPromptVisible = false;
  statesParentTagName = '';
  states: Option<StateCode>[] = [];
  selectedLocation?: StateCode = undefined;
  /** state to which the search is limited; `onConfirmLocation` copies it from `selectedLocation` */
  patientLocation?: StateCode = undefined;

  dataLoaded = false;
  /** true if the directory could not be read */
  loadingError = false;
  /** true if the search that `load` starts has found no doctor */
  noInitialDoctors = false;

  /** 0 for doctors, 1 for clinics */
  selectedTab = 0;
  doctorsTabVisible = true;
  byHospitalTabVisible = false;
  /** true for a search by name, which shows doctors and clinics in one list */
  singleSearch = false;
  doctor_list: DoctorRecord[] = [];
  hospital_list: DoctorRecord[] = [];
  doctor_listVisible = false;
  hospital_listVisible = false;
  doctor_searchLoaderVisible = false;
  hospital_searchLoaderVisible = false;
  doctor_loadMoreVisible = false;
  hospital_loadMoreVisible = false;
  doctor_problem = '';
  hospital_problem = '';
  readonly doctorTab: DoctorSearchTab;
  readonly hospitalTab: DoctorSearchTab;

  /** false while `load` sets the choices, so that these changes start no searches */
  #isSearchingOnChange = false;
  #typing?: ReturnType<typeof setTimeout> = undefined;
  #loads = 0;
  #searches = 0;
  #lastLoad: [DoctorSearchFilter?, object?] = [];

  constructor(
    services: Services,
    readonly confirmLocationEnabled = false,
  ) {
    super(services);
    this.doctorTab = new DoctorSearchTab(services, 0, 'doctor', this);
    this.hospitalTab = new DoctorSearchTab(services, 1, 'hospital', this);
    this.#searchOn(['doctorSpecialty', 'doctorLanguage', 'doctorVoucher'], () => this.#searchDoctors());
    this.#searchOn(['doctorCity', 'searchOrder'], () => this.#searchBoth());
    this.#searchOn(['currentCountry'], () => this.onCountryChange());
    this.#searchOn(['searchText'], () => {
      clearTimeout(this.#typing);
      this.#typing = setTimeout(() => this.#searchDoctors(), PAUSE);
    });
    this.track(() => services.appState.bind('running', () => this.#tryFailedAgain()));
  }

  override dispose(): void {
    clearTimeout(this.#typing);
    this.doctorTab.stop();
    this.hospitalTab.stop();
    super.dispose();
  }

  /** Loads the directory of doctors, fills the search form with the directory's cities and specialties, and starts a
   *  search, but doesn't wait for the results. `filter` contains the values to select in the form. `serverFilter`
   *  contains further restrictions for every search, and stays as it was if it is left out. */
  async load(filter: DoctorSearchFilter = {}, serverFilter = this.serverFilter ?? {}): Promise<void> {
    const load = ++this.#loads;
    this.#lastLoad = [filter, serverFilter];
    this.loadingError = false;
    try {
      await this.services.verifiedDoctorService.loadLocationData();
    } catch {
      // `verifiedDoctorService` has already reported the error.
      if (load === this.#loads) this.loadingError = true;
      return;
    }
    await this.#askForLocation();
    if (load !== this.#loads || this.confirmLocationPromptVisible) return;
    this.#isSearchingOnChange = false;
    this.serverFilter = serverFilter;
    this.showLocationData();
    this.dataLoaded = true;
    this.applyFilter(filter);
    if (this.hasLocationData) void this.#searchInitially();
    this.#isSearchingOnChange = true;
  }

  onRetry(): void {
    void this.load(...this.#lastLoad);
  }

  /** Repeats failed requests when the connection is back, or when the patient returns to the application. */
  #tryFailedAgain(): void {
    if (this.loadingError) this.onRetry();
    else for (const tab of [this.doctorTab, this.hospitalTab]) if (tab.problem) void tab.loadMore();
  }

  get noMatchingDoctorsText(): string {
    const isPersonal = this.providerFilter && this.noInitialDoctors && !this.searchText;
    return isPersonal ? texts.noMatchingPersonalizedDoctors : texts.noMatchingDoctors;
  }

  onFilter(): void {
    const { confirmLocationEnabled, currentCountry, services } = this;
    const lists = this.listsOf(currentCountry?.value);
    const screen = new DoctorFilterViewModel(services, this.selectedFilter, lists, { confirmLocationEnabled });
    screen.bind('countryChange', ({ countryCode }) => screen.refresh(this.listsOf(countryCode)));
    screen.bind('done', ({ filter }) => {
      const country = filter.currentCountry;
      if (country && country !== this.currentCountry?.value) services.verifiedDoctorService.setCurrentCountry(country);
      void this.load(filter);
    });
    services.viewService.navigateToView(SearchViews.findDoctorFilter, screen);
  }

  /** Repeats the search without filters, but still with the name in `searchText`. The patient can choose this if no
   *  result matches the filters. */
  onClearFilters(): void {
    void this.load({ doctorLanguage: ALL, doctorVoucher: '', sort: this.searchOrder?.value });
  }

  onSpecialtyClick(): void {
    const { navigation, viewService } = this.services;
    const picker = new SpecialtyFilterViewModel(this.selectedFilter, this.allSpecialties);
    picker.bind('done', ({ filter }) => {
      navigation.goBack(1);
      this.applyFilter({ ...this.selectedFilter, ...filter });
    });
    viewService.navigateToView(SearchViews.specialtyFilter, picker);
  }

  onVideoFilterClick(): void {
    this.doctorVideoCalendar = !this.doctorVideoCalendar;
    void this.#searchDoctors();
  }

  onCountryChange(): void {
    if (this.currentCountry) this.services.verifiedDoctorService.setCurrentCountry(this.currentCountry.value);
    void this.load();
  }

  onChangeTab({ index }: { index: number }): void {
    this.selectedTab = index;
    this.setVisibleTab(index);
  }

  setVisibleTab(index: number): void {
    this.doctorsTabVisible = index === 0;
    this.byHospitalTabVisible = index === 1;
  }

  clearSearchText(): void {
    this.searchText = '';
  }

  onDoctorSelected(doctor: DoctorRecord): void {
    this.trigger('openDoctor', { doctor: plainCopy(doctor) });
  }

  onLoadMoreDoctors(): void {
    void this.doctorTab.loadMore();
  }

  onLoadMoreHospitals(): void {
    void this.hospitalTab.loadMore();
  }

  onSendCase(): void {
    this.trigger('sendCase', {});
  }

  async onOpenHelp(): Promise<void> {
    await this.services.navigation.delayHandler();
    this.trigger('openHelp', {});
  }

  shouldShowRemoveIsolation(): boolean {
    return this.isIsolatedMode && this.services.page.isNativeShell;
  }

  async removeIsolation(): Promise<void> {
    if (!(await leaveIsolation(this.services))) return;
    this.isIsolatedMode = false;
    this.isolationName = texts.currentHospital;
    this.doctorTab.showLoading();
    this.hospitalTab.showLoading();
    await this.load();
  }

  onConfirmLocation(): void {
    this.patientLocation = this.selectedLocation;
    this.confirmLocationPromptVisible = false;
    void this.load();
  }

  /** Asks for the patient's state, because each doctor is licensed for one state. */
  async #askForLocation(): Promise<void> {
    if (!this.confirmLocationEnabled || this.patientLocation !== undefined) return;
    const { app, reports } = this.services;
    app.showLoading();
    try {
      const prompt = await readLocationPrompt(this.services);
      if (!prompt) return;
      this.statesParentTagName = prompt.parentTagName;
      this.states = prompt.states;
      this.selectedLocation = prompt.selected;
      this.confirmLocationPromptVisible = true;
    } catch (error) {
      // If the question can't be asked, the search finds the doctors of all states.
      reports.trackError(error);
    } finally {
      app.hideLoading();
    }
  }

  #searchOn(fields: (keyof FindDoctorViewModel)[], search: () => unknown): void {
    const onChange = () => this.#isSearchingOnChange && search();
    // `load` sets `#isSearchingOnChange` to false while it fills in the fields, so that this starts no search. With
    // `sync`, `onChange` runs during that time. Without it, `onChange` would run later, when the value is true again,
    // and would start a second search.
    this.track(() => watch(() => fields.map((field) => this[field]), onChange, { flush: 'sync' }));
  }

  async #searchInitially(): Promise<void> {
    this.noInitialDoctors = false;
    await this.#searchBoth();
    this.noInitialDoctors = !this.doctor_list.length;
  }

  /** Searches for doctors first, because most patients want one, and then for clinics. */
  async #searchBoth(): Promise<void> {
    const search = ++this.#searches;
    const profile = await this.services.profileService.profile();
    if (search !== this.#searches) return;
    this.patientType = profile?.patientType;
    this.providerFilter = this.#withLocation(profile?.providerFilter);
    await this.#searchDoctors();
    // If a newer search has started, that one requests the clinics.
    if (search === this.#searches) await this.hospitalTab.loadNewSearch(clinicQuery(this));
  }

  async #searchDoctors(): Promise<void> {
    clearTimeout(this.#typing);
    await this.doctorTab.loadNewSearch(doctorQuery(this));
  }

  #withLocation(filter?: { tags?: object }): object | undefined {
    if (this.patientLocation === undefined || !this.statesParentTagName) return filter;
    return { ...filter, tags: { ...filter?.tags, [this.statesParentTagName]: [this.patientLocation] } };
  }
}
