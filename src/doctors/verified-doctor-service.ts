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
    /** country of the booking platform */
    calendarCountry?: string;
  }
}

export interface DirectoryEvents {
  currentCountryChange: object;
  /** The directory was read. */
  currentCountryInit: object;
}

type Needs = Pick<
  Services,
  'cacheService' | 'featureParts' | 'profileService' | 'reports' | 'requests' | 'storageService' | 'user' | 'userStart'
>;

const byText = (a: { text: string }, b: { text: string }) => compareTexts(a.text, b.text);

/** Knows where the patient is and which doctors the directory has there. */
export class VerifiedDoctorService extends RawService<DirectoryEvents> {
  /** Scripts of editions listen here. */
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

  /** Rejects with a text for the user when neither the service nor the device knows the directory. */
  async loadLocationData(): Promise<void> {
    if (this.locationData) return;
    this.promise ??= this.#load();
    return this.promise;
  }

  /** The next load reads again. */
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

  /** Does nothing until the directory was read. */
  setCurrentCountry(countryCode: string): void {
    if (!this.locationData) return;
    this.locationData.countryCode = countryCode;
    this.trigger('currentCountryChange', {});
    this.#store(this.locationData);
    // The device knows it. The service learns it with the next change, or not at all.
    this.services.requests.postJSON('savePatientLocation', { countryCode }).catch(() => {});
  }

  /** Specialties that a country's doctors have, by name; without a country those of the current one. */
  getAvailableSpecialties(country?: string): SpecialtyOption[] {
    return this.specialtiesOf(country).sort(byText);
  }

  getAvailableCities(country?: string): { text: string; value: string }[] {
    return this.#citiesOf(country).sort(byText);
  }

  /** Whether somebody is listed in the current country. */
  get hasDoctors(): boolean {
    return this.#citiesOf().length > 0;
  }

  /** In no order: browsers take long to learn an alphabet, and the first screen needs none. */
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

  /** Never rejects. In a clinic of its own the query finds that clinic's doctors only. */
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
      // The profile itself and all its code would keep the first screen waiting.
      const copy = await this.services.cacheService.getFromCache<PatientProfile>('profile', true);
      const specialties = specialtiesFor(copy);
      const data = await this.#read(specialties);
      // A first visit asks before it knows whose storage this is.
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
    // Somebody has entered or left a clinic meanwhile: what came is the directory of the other place.
    return this.loadLocationData();
  }

  /** Some profiles narrow the directory. The device may not have known that yet, or may have known it otherwise. */
  async #followProfile(asked: string): Promise<void> {
    const { featureParts, reports } = this.services;
    const clearings = this.#clearings;
    try {
      // Its files have time until the first screen is there.
      await isPageFilled;
      await featureParts.ready('profile');
      const specialties = specialtiesFor(await this.services.profileService.profile());
      if (specialties === asked) return;
      const data = await this.#read(specialties);
      // The patient may have chosen another country meanwhile.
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

/** The patient has come through a clinic that shows only its own doctors. */
const isIsolated = (): boolean => stored.customIsIsolated.read() === 'true';

/** codes of the specialties that the profile narrows the directory to */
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
