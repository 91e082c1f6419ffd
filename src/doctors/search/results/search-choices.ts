/*
 * Keeps the patient's choices as whole options and converts them to and from the plain values of a
 * filter. `selectedFilter` reads the values out, and `applyFilter` looks values up in the current
 * lists. `showLocationData` must therefore run before `applyFilter`, as it does in `load`: it
 * replaces the lists and resets the choices that depend on them. The derived class watches many of
 * these fields, so an assignment can start a search unless `load` has switched that off.
 */
import { config } from '../../../config';
import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import type { SpecialtyOption } from '../../model/directory-search';
import type { SpecialtyCode } from '../../model/doctor-parts';
import { takesCases } from '../../rules/takes-cases';
import { readIsolation } from '../filters/isolation';
import { ALL, type DoctorSearchFilter, type FilterLists, type Option, type SearchOrder } from '../model/search-filter';
import { countryOptions, languageOptions, listsOf } from '../model/search-options';

/**
 * Compares as strings, so a filter with '3' finds the option with the number 3. Returns undefined
 * if no option matches.
 */
const find = <Found extends Option<unknown>>(options: readonly Found[], value: unknown): Found | undefined =>
  options.find((option) => String(option.value) === String(value));

/**
 * A missing option counts as not chosen, just like `ALL`.
 */
const isChosen = (option?: Option<unknown>): boolean => Boolean(option) && option!.value !== ALL;

/** Base class with the patient's choices for a search, and the options in the patient's country. */
export abstract class SearchChoices<Events extends object> extends ViewModel<Events> {
  /**
   * Not part of `selectedFilter` and not reset with the country, so a typed name survives a
   * changed filter or country.
   */
  searchText = '';
  readonly allCountries = countryOptions();
  currentCountry?: Option = undefined;
  allCities: Option[] = [];
  allSpecialties: SpecialtyOption[] = [];
  readonly allLanguages = languageOptions();
  readonly doctorSearchOrders: Option<SearchOrder>[] = [
    { text: texts.searchOrderDoctorsNewest, value: 'newest' },
    { text: texts.searchOrderDoctorsBestRated, value: 'rating' },
  ];
  /** the options "with voucher" and "without voucher"; empty if no filter for vouchers is offered */
  readonly voucherOptions: Option[] = [];
  /**
   * Can be true while `voucherOptions` is empty, because it is set before the constructor returns
   * early.
   */
  readonly hasValidVoucher: boolean;
  doctorCity?: Option = undefined;
  doctorSpecialty?: Option<SpecialtyCode> = undefined;
  /**
   * Field initializers run in order, so `allLanguages` must stay above this line.
   */
  doctorLanguage?: Option = this.allLanguages[0];
  doctorVoucher?: Option = undefined;
  searchOrder?: Option<SearchOrder> = undefined;
  doctorVideoCalendar = false;

  isIsolatedMode: boolean;
  isolationName: string;
  /** true if the directory has doctors in `currentCountry` */
  hasLocationData = false;
  /** true if patients in this country can send cases to the service's own doctors */
  shouldAllowCase = true;

  /**
   * Kept apart from `allSpecialties`, so it is assigned directly instead of being looked up there.
   */
  readonly #allSpecialtiesOption: Option<SpecialtyCode> = { text: texts.allSpecialties, value: ALL };

  constructor(protected readonly services: Services) {
    super();
    const { isIsolatedMode, isolationName } = readIsolation();
    this.isIsolatedMode = isIsolatedMode;
    this.isolationName = isolationName;
    const voucher = services.voucherService.GetValidVoucher();
    this.hasValidVoucher = Boolean(voucher);
    // In the editions of clinics and partners, all doctors accept the voucher, so no filter is needed.
    if (!voucher || config.isWhiteLabel) return;
    this.voucherOptions.push(
      { text: texts.filterWithVoucher, value: voucher.voucherPolicy },
      { text: texts.filterWithoutVoucher, value: '' },
    );
    // A patient with a voucher starts with the search limited to it, for example to the policy
    // 'care'.
    this.doctorVoucher = this.voucherOptions[0];
  }

  get hasSpecialtyFilter(): boolean {
    return isChosen(this.doctorSpecialty);
  }

  get hasCityFilter(): boolean {
    return isChosen(this.doctorCity);
  }

  get hasLanguageFilter(): boolean {
    return isChosen(this.doctorLanguage);
  }

  get languageVisible(): boolean {
    return this.hasLanguageFilter;
  }

  /**
   * Depends on whether the option's value is empty, not on `ALL` as for city, language and
   * specialty.
   */
  get hasVoucherFilter(): boolean {
    return Boolean(this.doctorVoucher?.value);
  }

  get hasVideoFilter(): boolean {
    return this.doctorVideoCalendar;
  }

  get hasFilter(): boolean {
    const { hasCityFilter, hasLanguageFilter, hasSpecialtyFilter, hasVideoFilter, hasVoucherFilter } = this;
    return hasCityFilter || hasLanguageFilter || hasSpecialtyFilter || hasVideoFilter || hasVoucherFilter;
  }

  get voucherOptionsVisible(): boolean {
    return this.voucherOptions.length > 0 && this.hasValidVoucher;
  }

  /**
   * The country can be changed only where the directory has no doctors and the patient isn't in
   * isolated mode.
   */
  get hideCountryChange(): boolean {
    return this.hasLocationData || this.isIsolatedMode;
  }

  get selectedFilter(): DoctorSearchFilter {
    return {
      currentCountry: this.currentCountry?.value,
      doctorSpecialty: this.doctorSpecialty?.value,
      doctorLanguage: this.doctorLanguage?.value,
      doctorCity: this.doctorCity?.value,
      doctorVoucher: this.doctorVoucher?.value,
      doctorVideoCalendar: this.doctorVideoCalendar,
      sort: this.searchOrder?.value,
    };
  }

  /** Returns the options of the filter screen for a country. */
  listsOf(country?: string): FilterLists {
    const { allCountries, allLanguages, voucherOptions } = this;
    // This calls the imported function, not the method of the same name.
    return { ...listsOf(this.services.verifiedDoctorService, country), allCountries, allLanguages, voucherOptions };
  }

  /** Shows the options of the current country, and resets city, specialty and order. */
  protected showLocationData(): void {
    const { verifiedDoctorService } = this.services;
    const country = verifiedDoctorService.getCurrentCountry();
    this.shouldAllowCase = takesCases(country);
    // Keeps the previous option if the service's country isn't among `allCountries`.
    this.currentCountry = find(this.allCountries, country) ?? this.currentCountry;
    // Must come before the city is reset, or `allCities[0]` would be read from the lists of the
    // previous country.
    Object.assign(this, listsOf(verifiedDoctorService));
    this.searchOrder = this.doctorSearchOrders[0];
    this.doctorCity = this.allCities[0];
    this.doctorSpecialty = this.#allSpecialtiesOption;
  }

  /**
   * Values that are left out keep the present choice, except for video. A value that is in none of
   * the options clears its choice.
   */
  protected applyFilter(filter: DoctorSearchFilter): void {
    const { doctorCity, doctorLanguage, doctorSpecialty, doctorVoucher, sort } = filter;
    const chosen = this.selectedFilter;
    // Skips empty values and those that equal the present choice, so that these cause no
    // assignment.
    const isNew = (value: unknown, field: keyof DoctorSearchFilter) => value && String(value) !== String(chosen[field]);
    if (isNew(doctorSpecialty, 'doctorSpecialty'))
      this.doctorSpecialty =
        doctorSpecialty === ALL ? this.#allSpecialtiesOption : find(this.allSpecialties, doctorSpecialty);
    if (isNew(doctorCity, 'doctorCity')) this.doctorCity = find(this.allCities, doctorCity);
    if (isNew(doctorLanguage, 'doctorLanguage')) this.doctorLanguage = find(this.allLanguages, doctorLanguage);
    // Checks for undefined instead of using `isNew`, which would ignore the empty value that
    // `onClearFilters` passes.
    if (doctorVoucher !== undefined && doctorVoucher !== chosen.doctorVoucher)
      this.doctorVoucher = find(this.voucherOptions, doctorVoucher);
    // A filter without this field switches the video filter off, so a `load` without arguments
    // does so too.
    this.doctorVideoCalendar = Boolean(filter.doctorVideoCalendar);
    if (isNew(sort, 'sort')) this.searchOrder = find(this.doctorSearchOrders, sort);
  }
}
