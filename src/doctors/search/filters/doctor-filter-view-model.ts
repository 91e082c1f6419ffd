/*
 * Holds the user's choices on the filter screen until they are applied or cleared. A change of
 * country goes out as `countryChange`, and the listener answers by calling `refresh` with the new
 * lists. A specialty is chosen on a screen of its own, whose result is copied back. Applying and
 * clearing both end in `#finish`, which sends the resulting filter as `done` and leaves the
 * screen.
 */
import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { plainCopy, ViewModel } from '../../../toolkit';
import {
  ALL,
  type CountryLists,
  type DoctorSearchFilter,
  type FilterLists,
  type FindDoctorOptions,
} from '../model/search-filter';
import { SearchViews } from '../views';
import { readIsolation } from './isolation';
import { SpecialtyFilterViewModel } from './specialty-filter-view-model';

interface FilterEvents {
  /** Triggered when another country is chosen. The listener passes that country's options to `refresh`. */
  countryChange: { countryCode: string };
  done: { filter: DoctorSearchFilter };
}

/** View model of the screen with all filters. Choices have no effect before the user presses "Apply" or "Clear". */
export class DoctorFilterViewModel extends ViewModel<FilterEvents> {
  filter: DoctorSearchFilter;
  readonly allCountries: FilterLists['allCountries'];
  readonly allLanguages: FilterLists['allLanguages'];
  allSpecialties: CountryLists['allSpecialties'];
  allCities: CountryLists['allCities'];
  hasLocationData: boolean;
  filterByVoucher: boolean;
  readonly hasVoucherOptions: boolean;
  readonly isIsolatedMode = readIsolation().isIsolatedMode;
  readonly confirmLocationEnabled: boolean;
  /** filter value that finds only doctors who accept the patient's voucher */
  readonly voucher_option: string;

  constructor(
    private readonly services: Pick<Services, 'navigation' | 'viewService'>,
    filter: DoctorSearchFilter,
    lists: FilterLists,
    { confirmLocationEnabled = false }: FindDoctorOptions = {},
  ) {
    super();
    // The copy keeps choices away from the caller's filter, so leaving the screen without applying
    // them changes nothing there.
    this.filter = { ...filter };
    this.allCountries = lists.allCountries;
    this.allLanguages = lists.allLanguages;
    this.allSpecialties = lists.allSpecialties;
    this.allCities = lists.allCities;
    this.hasLocationData = lists.hasLocationData;
    this.hasVoucherOptions = lists.voucherOptions.length > 0;
    // Takes the first option with a value that isn't empty. If there is none, filtering by voucher
    // has no effect, because the value stays empty.
    this.voucher_option = lists.voucherOptions.find(({ value }) => value)?.value ?? '';
    this.filterByVoucher = Boolean(filter.doctorVoucher);
    this.confirmLocationEnabled = confirmLocationEnabled;
  }

  get hasCities(): boolean {
    return this.hasLocationData && this.allCities.length > 0;
  }

  /**
   * Hidden whenever `confirmLocationEnabled` is set. Otherwise isolated mode shows it only if
   * there are cities to choose from, and normal mode shows it even without cities.
   */
  get hasLocationFilter(): boolean {
    return !this.confirmLocationEnabled && (this.hasCities || !this.isIsolatedMode);
  }

  get specialtyText(): string {
    const { doctorSpecialty = ALL } = this.filter;
    if (doctorSpecialty === ALL) return texts.allSpecialties;
    // Both sides are compared as strings, so the number 12 matches "12". A specialty that the
    // current list lacks gives an empty text.
    return this.allSpecialties.find(({ value }) => String(value) === String(doctorSpecialty))?.text ?? '';
  }

  setCountry(countryCode: string): void {
    this.filter.currentCountry = countryCode;
    this.onCountryChange();
  }

  /**
   * Expects the new country in `filter` already, which is why `setCountry` writes it first.
   */
  onCountryChange(): void {
    this.trigger('countryChange', { countryCode: this.filter.currentCountry ?? '' });
  }

  /** Shows the options of the chosen country. */
  refresh({ allCities, allSpecialties, hasLocationData }: CountryLists): void {
    Object.assign(this, { allCities, allSpecialties, hasLocationData });
    // The city and specialty chosen before may not exist in the new lists, so both return to
    // "all". The language and the voucher choice stay.
    Object.assign(this.filter, { doctorCity: ALL, doctorSpecialty: ALL });
  }

  onSpecialtyClick(): void {
    const { navigation, viewService } = this.services;
    const picker = new SpecialtyFilterViewModel(this.filter, this.allSpecialties);
    // Only the specialty is taken over from the picker, so the other choices made on this screen
    // remain as they are. Going back one step closes the picker.
    picker.bind('done', ({ filter }) => {
      navigation.goBack(1);
      this.filter.doctorSpecialty = filter.doctorSpecialty;
    });
    viewService.navigateToView(SearchViews.specialtyFilter, picker);
  }

  /**
   * `filterByVoucher` alone decides about the voucher: the `doctorVoucher` that came with the
   * original filter is overwritten either way.
   */
  onApplyFilter(): void {
    this.#finish({ ...plainCopy(this.filter), doctorVoucher: this.filterByVoucher ? this.voucher_option : '' });
  }

  /**
   * The country survives clearing, because the lists of cities and specialties belong to it.
   */
  onClearFilter(): void {
    const { currentCountry } = this.filter;
    this.#finish({ currentCountry, doctorCity: ALL, doctorSpecialty: ALL, doctorLanguage: ALL, doctorVoucher: '' });
  }

  #finish(filter: DoctorSearchFilter): void {
    this.trigger('done', { filter });
    this.services.navigation.goBack(1);
  }
}
