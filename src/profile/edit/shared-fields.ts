import { config } from '../../config';
import { loadTimeZones, texts } from '../../localization';
import { ownChanges } from '../../shell/forms/own-changes';
import { PropertyTagsClient } from '../../shell/property-tags/property-tags-client';
import { TagOptionsHelper } from '../../shell/property-tags/tag-options-helper';
import type { Services } from '../../shell/services';
import { ObservableObject, plainCopy } from '../../toolkit';
import type { CoreSharedProfile, NamedEntry } from '../model/patient-profile';
import { ListChoice } from './list-choice';

type Needs = Pick<Services, 'profileService' | 'reports' | 'site' | 'user'>;

/** Settings of a field for which the patient chooses an entry from a list. The list comes from the server, which stores
 *  each entry as a "tag" that belongs to a parent tag. `parentTagName` is the name of that parent tag. */
interface TagField {
  enabled?: boolean;
  parentTagName?: string;
}

export interface InsuranceRow extends NamedEntry {
  code: string;
}

/** Fields that the patient shares with the booking partner. Most are chosen from lists, and all are stored together. */
export class SharedFields extends ObservableObject {
  readonly region: ListChoice;
  readonly state: ListChoice;
  readonly sexAtBirth: ListChoice;
  readonly timezone: ListChoice;
  /** chosen insurer; used only by clinics that allow no more than one */
  readonly insurer: ListChoice;
  insurerCode: string;
  insurances: InsuranceRow[];
  insurers: NamedEntry[] = [];
  multipleInsurancesVisible = false;
  /** address fields, which only scripts of clinics can set, because the form doesn't show them */
  address: Pick<CoreSharedProfile, 'address' | 'address2' | 'city' | 'zipCode'> = {};
  #hasInsurers = false;
  readonly #stored?: CoreSharedProfile;
  readonly #opened: CoreSharedProfile;

  constructor(
    private readonly services: Needs,
    stored?: CoreSharedProfile,
  ) {
    super();
    this.#stored = stored;
    const { insurance, insurances = [], patientTimezone: zone, region, sexAtBirth, state } = stored ?? {};
    this.region = new ListChoice(region);
    this.state = new ListChoice(state);
    this.sexAtBirth = new ListChoice(sexAtBirth);
    this.timezone = new ListChoice(zone ? { id: zone, name: zone } : null);
    this.insurer = new ListChoice(insurance);
    this.insurerCode = insurances[0]?.code ?? '';
    this.insurances = plainCopy(insurances);
    this.#opened = this.entries;
  }

  /** Loads the lists of all visible fields. If a list can't be loaded, the other lists are still loaded. */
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

  /** Returns the id of the insurer called `name`, or an empty text if the booking partner doesn't know it. */
  idOf(name: string): string {
    return this.insurers.find((insurer) => insurer.name === name)?.id ?? '';
  }

  /** Stored values with the changes that the user has made. A value that the form has selected itself, such as the
   *  default time zone, isn't included. */
  get entries(): CoreSharedProfile {
    const { region, sexAtBirth, state, timezone } = this;
    return {
      ...this.address,
      region: region.entry,
      state: state.entry,
      sexAtBirth: sexAtBirth.entry,
      patientTimezone: timezone.isTouched ? timezone.id : (this.#stored?.patientTimezone ?? ''),
      insurances: this.#insurances,
    };
  }

  /** Returns all fields after applying `changes` to `stored`, because the service stores them together. */
  onto(
    stored?: CoreSharedProfile,
    changes = ownChanges(this.#opened, this.entries).changes,
  ): CoreSharedProfile | undefined {
    // A default time zone alone isn't saved.
    if (!Object.keys(changes).length) return stored;
    const zone = changes.patientTimezone ?? (stored?.patientTimezone || this.timezone.id);
    const patientTimezone = config.featuresConfig.timezoneSupport ? zone : '';
    return { insurances: [], region: null, state: null, sexAtBirth: null, ...stored, ...changes, patientTimezone };
  }

  get value(): CoreSharedProfile | undefined {
    return this.onto(this.#stored);
  }

  get #insurances(): InsuranceRow[] {
    const opened = this.#stored?.insurances ?? [];
    if (this.multipleInsurancesVisible)
      return this.insurances.map(({ id, name, code }) => {
        const known = opened.find((row) => row.name === name && row.code === code);
        return known ?? { id: this.#hasInsurers ? this.idOf(name) : id, name, code };
      });
    const { chosen, isTouched } = this.insurer;
    if (!isTouched && this.insurerCode === (opened[0]?.code ?? '')) return opened;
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
    this.timezone.suggest(String(usual));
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
