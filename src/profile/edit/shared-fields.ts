import { config } from '../../config';
import { loadTimeZones, texts } from '../../localization';
import { PropertyTagsClient } from '../../shell/property-tags/property-tags-client';
import { TagOptionsHelper } from '../../shell/property-tags/tag-options-helper';
import type { Services } from '../../shell/services';
import { ObservableObject, plainCopy } from '../../toolkit';
import type { CoreSharedProfile, NamedEntry } from '../model/patient-profile';
import { ListChoice } from './list-choice';

type Needs = Pick<Services, 'profileService' | 'reports' | 'site' | 'user'>;

/** A list of the server that an edition asks for. */
interface TagField {
  enabled?: boolean;
  parentTagName?: string;
}

export interface InsuranceRow extends NamedEntry {
  code: string;
}

const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one) === JSON.stringify(other);

/** What the patient shares with the booking platform: chosen from its lists, and saved as a whole. */
export class SharedFields extends ObservableObject {
  readonly region: ListChoice;
  readonly state: ListChoice;
  readonly sexAtBirth: ListChoice;
  readonly timezone: ListChoice;
  /** the only insurer, where one is enough */
  readonly insurer: ListChoice;
  insurerCode: string;
  insurances: InsuranceRow[];
  insurers: NamedEntry[] = [];
  multipleInsurancesVisible = false;
  /** what an edition has entered of the address: the form doesn't ask for it */
  address: Pick<CoreSharedProfile, 'address' | 'address2' | 'city' | 'zipCode'> = {};
  #hasInsurers = false;
  /** the edition's time zone, shown to whoever has none */
  #usualZone?: string;
  readonly #stored?: CoreSharedProfile;

  constructor(
    private readonly services: Needs,
    stored?: CoreSharedProfile,
  ) {
    super();
    const { insurance, insurances = [], patientTimezone: zone, region, sexAtBirth, state } = stored ?? {};
    this.#stored = stored;
    this.region = new ListChoice(region);
    this.state = new ListChoice(state);
    this.sexAtBirth = new ListChoice(sexAtBirth);
    this.timezone = new ListChoice(zone ? { id: zone, name: zone } : null);
    this.insurer = new ListChoice(insurance);
    this.insurerCode = insurances[0]?.code ?? '';
    this.insurances = plainCopy(insurances);
  }

  /** Every list that the edition shows. One that fails leaves the stored entry to choose. */
  async load(): Promise<void> {
    const { ordavioSharedFields, timezoneSupport } = config.featuresConfig;
    const { insurances, multipleInsurances, regions } = ordavioSharedFields;
    this.region.isVisible = regions;
    this.insurer.isVisible = insurances && !multipleInsurances;
    this.multipleInsurancesVisible = insurances && multipleInsurances;
    this.timezone.isVisible = timezoneSupport;
    const results = await Promise.allSettled([
      regions && this.#loadRegions(),
      insurances && this.#loadInsurers(),
      timezoneSupport && this.#loadTimeZones(),
      this.#loadTags(),
    ]);
    const failed = results.find((result) => result.status === 'rejected');
    if (failed) throw failed.reason;
  }

  /** empty for an insurer that the platform doesn't know */
  idOf(name: string): string {
    return this.insurers.find((insurer) => insurer.name === name)?.id ?? '';
  }

  /** As it is saved. Without time zones none is kept, and the edition's own goes along: neither alone is a change. */
  get value(): CoreSharedProfile {
    const stored: CoreSharedProfile = plainCopy(this.#stored) ?? {};
    const hasChosenZone = config.featuresConfig.timezoneSupport && this.timezone.id !== this.#usualZone;
    const value = {
      ...stored,
      ...this.address,
      insurances: this.#preparedInsurances(stored.insurances ?? []),
      region: this.region.chosen,
      state: this.state.chosen,
      sexAtBirth: this.sexAtBirth.chosen,
      patientTimezone: config.featuresConfig.timezoneSupport ? this.timezone.id : '',
    };
    const isUnchanged = !hasChosenZone && isSame({ ...value, patientTimezone: stored.patientTimezone }, stored);
    return isUnchanged ? stored : value;
  }

  #preparedInsurances(stored: InsuranceRow[]): InsuranceRow[] {
    if (this.multipleInsurancesVisible)
      return this.insurances.map(({ id, name, code }) => ({
        id: this.#hasInsurers ? this.idOf(name) : id,
        name,
        code,
      }));
    if (!this.insurer.isVisible) return stored;
    const { chosen } = this.insurer;
    return chosen ? [{ id: chosen.id, name: chosen.name, code: this.insurerCode }] : [];
  }

  async #loadRegions(): Promise<void> {
    this.region.offer(await this.services.profileService.loadOrdavioEntities('regions'));
  }

  async #loadInsurers(): Promise<void> {
    const insurers = await this.services.profileService.loadOrdavioEntities('insurances');
    this.insurer.offer(insurers);
    this.insurers = insurers;
    this.#hasInsurers = insurers.length > 0;
  }

  async #loadTimeZones(): Promise<void> {
    const zones = (await loadTimeZones()).map(({ tz, text }) => ({ id: tz, name: text }));
    const hasNone = !this.timezone.id;
    this.timezone.offer([{ id: '', name: texts.notSet }, ...zones]);
    const usual = hasNone && (await this.services.user.getFeatureFlag('defaultTimezone'));
    if (!zones.some(({ id }) => id === usual) || this.timezone.id) return;
    this.#usualZone = String(usual);
    this.timezone.id = String(usual);
  }

  async #loadTags(): Promise<void> {
    const fields = (await this.services.user.getFeatureFlag('patientProps')) as
      | { usStatesField?: TagField; sexAtBirthField?: TagField }
      | undefined;
    await Promise.all([
      this.#offerTags(this.state, fields?.usStatesField, true),
      this.#offerTags(this.sexAtBirth, fields?.sexAtBirthField, false),
    ]);
  }

  async #offerTags(choice: ListChoice, field: TagField | undefined, sortAlphabetically: boolean): Promise<void> {
    if (!field?.enabled) return;
    choice.isVisible = true;
    const { reports, site } = this.services;
    const client = new PropertyTagsClient({ apiRoot: site.apiRoot, trackError: (error) => reports.trackError(error) });
    const options = await new TagOptionsHelper(client).getCustomTagsBindingList(field.parentTagName ?? '', {
      sortAlphabetically,
    });
    choice.offer(options.map(({ text, value }) => ({ id: String(value), name: text })));
  }
}
