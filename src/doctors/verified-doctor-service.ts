import { config } from '../config';
import { compareTexts, getLanguageText, nomenclature, texts } from '../localization';
import type { PatientProfile } from '../profile';
import { isPageFilled } from '../shell/helpers/later';
import { RequestError } from '../shell/requests/request-error';
import type { Services } from '../shell/services';
import { stored } from '../shell/storage/keys';
import { RawService } from '../toolkit';
import type {
  City,
  DoctorSearchQuery,
  DoctorSearchReply,
  PatientLocationData,
  SpecialtyOption,
} from './model/directory-search';
import type { SpecialtyCode } from './model/doctor-parts';
import { readDirectory, storeDirectory } from './stored-directory';

declare module '../shell/services' {
  interface Services {
    verifiedDoctorService: VerifiedDoctorService;
  }
}

declare module '../shell/user/user-data' {
  interface UserData {
    /** country in which the patient looks for doctors */
    patientLocation?: string;
  }
  interface CustomData {
    /** country for which the booking partner's site is opened; the partner has a site for each country */
    calendarCountry?: string;
  }
}

export interface DirectoryEvents {
  currentCountryChange: object;
  /** Triggered when the directory was read. */
  currentCountryInit: object;
}

type Needs = Pick<
  Services,
  'cacheService' | 'featureParts' | 'profileService' | 'reports' | 'requests' | 'storageService' | 'user' | 'userStart'
>;

const byText = (a: { text: string }, b: { text: string }) => compareTexts(a.text, b.text);

/** Manages the directory of doctors: knows the patient's country, and the specialties and cities that have doctors
 *  there. */
export class VerifiedDoctorService extends RawService<DirectoryEvents> {
  /** event emitter, under the name that scripts of clinics use */
  readonly events = this as Pick<RawService<DirectoryEvents>, 'bind' | 'unbind' | 'trigger'>;
  locationData?: PatientLocationData;
  promise?: Promise<void>;
  specialtiesByLocation = new Map<string, SpecialtyCode[]>();
  citiesByLocation = new Map<string, City[]>();

  #clearings = 0;

  constructor(private readonly services: Needs) {
    super();
  }

  get locationItems() {
    return this.locationData?.locationItems ?? [];
  }

  /** Reads the directory, if that hasn't happened yet. Rejects with a message for the user if neither the service nor
   *  the device's cache has it. */
  async loadLocationData(): Promise<void> {
    if (this.locationData) return;
    this.promise ??= this.#load();
    return this.promise;
  }

  /** Makes the next call of `loadLocationData` read the directory again. */
  clearLocationData(): void {
    this.#clearings++;
    this.locationData = undefined;
    this.promise = undefined;
    this.#sortByCountry();
  }

  getCurrentCountry(): string | undefined {
    if (config.fixedCountryCode) return config.fixedCountryCode;
    const data = this.locationData ?? readDirectory(this.services);
    return data ? (data.countryCode ?? '') : this.services.user.customData.calendarCountry;
  }

  /** Changes the country in which the patient searches. Does nothing before the directory was read. */
  setCurrentCountry(countryCode: string): void {
    if (!this.locationData) return;
    this.locationData.countryCode = countryCode;
    this.trigger('currentCountryChange', {});
    this.#store(this.locationData);
    // Ignores a failed request, because this device has already stored the country.
    this.services.requests.postJSON('savePatientLocation', { countryCode }).catch(() => {});
  }

  /** Returns the specialties of a country's doctors, sorted by name. The default is the current country. */
  getAvailableSpecialties(country?: string): SpecialtyOption[] {
    return this.specialtiesOf(country).sort(byText);
  }

  getAvailableCities(country?: string): { text: string; value: string }[] {
    return this.#citiesOf(country).sort(byText);
  }

  /** True if the directory has doctors in the current country. */
  get hasDoctors(): boolean {
    return this.#citiesOf().length > 0;
  }

  /** Returns the specialties of a country's doctors, unsorted. Sorting all of them by name would delay the first
   *  screen, which shows only a few. */
  specialtiesOf(country?: string): SpecialtyOption[] {
    const codes = this.specialtiesByLocation.get(country || this.getCurrentCountry() || '') ?? [];
    return codes
      .flatMap((code) => nomenclature.specialty.find(({ value }) => String(value) === String(code)) ?? [])
      .map(({ customData, key = '', text = '', value }) => {
        const { featureOrder, isFeatured } = (customData ?? {}) as Partial<SpecialtyOption>;
        return { text, value, key: key.toLowerCase(), isFeatured, featureOrder };
      })
      .filter(({ text }) => text);
  }

  #citiesOf(country?: string): { text: string; value: string }[] {
    const cities = this.citiesByLocation.get(country || this.getCurrentCountry() || '') ?? [];
    return cities
      .map(({ code, name }) => ({ text: getLanguageText(name) ?? '', value: code }))
      .filter(({ text }) => text);
  }

  /** Searches for doctors or clinics. Never rejects, but resolves with `error` if the search fails. */
  async search(query: DoctorSearchQuery): Promise<{ error?: unknown; result?: DoctorSearchReply }> {
    if (isIsolated())
      Object.assign(query, {
        groupCode: stored.customGroupCode.read() ?? '',
        doctorId: stored.customDoctorId.read() ?? '',
      });
    try {
      const result = await this.services.requests.postJSON<DoctorSearchReply | undefined>('searchDoctors', query);
      return result ? { result } : { error: texts.timeoutMessage };
    } catch (error) {
      return { error };
    }
  }

  async #load(): Promise<void> {
    const clearings = this.#clearings;
    const isCurrent = () => clearings === this.#clearings;
    try {
      // Uses the cached profile, because loading the profile's code would delay the first screen.
      const copy = await this.services.cacheService.getFromCache<PatientProfile>('profile', true);
      const specialties = specialtiesFor(copy);
      const data = await this.#read(specialties);
      // On a first visit, the directory is requested before the user is known, but it can be stored only for a known
      // user.
      await this.services.userStart.ready;
      if (isCurrent()) {
        this.#apply(data);
        void this.#followProfile(specialties);
        return;
      }
    } catch (error) {
      if (isCurrent()) throw error;
    } finally {
      if (isCurrent()) this.promise = undefined;
    }
    // The patient has entered or left a clinic's own directory meanwhile, so this result is outdated.
    return this.loadLocationData();
  }

  /** The directory was first read for the specialties in the cached profile (`asked`), so that the user needn't wait
   *  for the current profile. This function then loads the current profile. If that has other specialties, it reads the
   *  directory again. */
  async #followProfile(asked: string): Promise<void> {
    const { featureParts, reports } = this.services;
    const clearings = this.#clearings;
    try {
      // Waits for the first screen, so that loading the profile's files doesn't delay it.
      await isPageFilled;
      await featureParts.ready('profile');
      const specialties = specialtiesFor(await this.services.profileService.profile());
      if (specialties === asked) return;
      const data = await this.#read(specialties);
      // Keeps the current country, because the patient may have chosen it meanwhile.
      if (clearings === this.#clearings) this.#apply({ ...data, countryCode: this.locationData!.countryCode });
    } catch (error) {
      reports.trackError(error);
    }
  }

  async #read(specialties: string): Promise<PatientLocationData> {
    const { reports, requests } = this.services;
    const known = readDirectory(this.services);
    try {
      return await requests.getJSON<PatientLocationData>(`verifiedDoctorsData?${parameters(specialties, known)}`);
    } catch (error) {
      if (known) return known;
      reports.trackError(texts.timeoutMessage);
      throw new RequestError(texts.timeoutMessage, error instanceof RequestError ? error.status : 0);
    }
  }

  #apply(data: PatientLocationData): void {
    this.locationData = data;
    this.#store(data);
    this.#sortByCountry();
    this.trigger('currentCountryInit', {});
  }

  #sortByCountry(): void {
    const items = this.locationItems.filter(({ countryCode }) => countryCode);
    this.specialtiesByLocation = new Map(items.map(({ countryCode, data }) => [countryCode!, data?.specialties ?? []]));
    this.citiesByLocation = new Map(items.map(({ countryCode, data }) => [countryCode!, data?.cities ?? []]));
  }

  #store(data: PatientLocationData): void {
    storeDirectory(this.services, data);
    this.services.user.patientLocation = data.countryCode;
  }
}

/** Returns whether the patient is in a clinic's own directory, which has only that clinic's doctors. */
const isIsolated = (): boolean => stored.customIsIsolated.read() === 'true';

/** Returns the codes of the specialties to which the profile limits the directory. */
function specialtiesFor(profile: Pick<PatientProfile, 'providerFilter'> | null): string {
  const { specialties = [] } = (profile?.providerFilter ?? {}) as { specialties?: SpecialtyCode[] };
  return specialties.join(',');
}

function parameters(specialties: string, known?: PatientLocationData): string {
  const values = {
    providerFilterSpecialties: specialties,
    countryCode: known?.countryCode,
    ...(isIsolated() && { groupCode: stored.customGroupCode.read(), doctorId: stored.customDoctorId.read() }),
  };
  return Object.entries(values)
    .flatMap(([name, value]) => (value ? `${name}=${encodeURIComponent(value)}` : []))
    .join('&');
}
