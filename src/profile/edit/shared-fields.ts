import { config } from '../../config';
import { loadTimeZones, texts } from '../../localization';
import { ownList } from '../../shell/forms/own-changes';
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

/** What the patient shares with the booking platform: chosen from its lists, and stored as a whole. */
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

  get value(): CoreSharedProfile | undefined {
    return this.onto(this.#stored);
  }

  /** What was entered here, onto what is stored by now. Without time zones none is kept, and the edition's own goes along:
   *  neither alone is a change. */
  onto(stored?: CoreSharedProfile): CoreSharedProfile | undefined {
    const { region, sexAtBirth, state, timezone } = this;
    const choices = Object.entries({ region, sexAtBirth, state }).filter(([, { isTouched }]) => isTouched);
    const changed: CoreSharedProfile = {
      ...stored,
      ...this.address,
      ...Object.fromEntries(choices.map(([name, { chosen }]) => [name, chosen])),
    };
    const insurances = this.#insurancesOnto(stored?.insurances ?? []);
    if (insurances.length || stored?.insurances) changed.insurances = insurances;
    if (!timezone.isTouched && isSame(changed, stored ?? {})) return stored;
    const zone = timezone.isTouched ? timezone.id : stored?.patientTimezone || timezone.id;
    const patientTimezone = config.featuresConfig.timezoneSupport ? zone : '';
    return { insurances: [], region: null, state: null, sexAtBirth: null, ...changed, patientTimezone };
  }

  #insurancesOnto(stored: InsuranceRow[]): InsuranceRow[] {
    const opened = this.#stored?.insurances ?? [];
    if (this.multipleInsurancesVisible) {
      const entered = this.insurances.map(({ id, name, code }) => ({
        id: this.#hasInsurers ? this.idOf(name) : id,
        name,
        code,
      }));
      return ownList(opened, entered, stored, ({ code, name }) => JSON.stringify([name, code]));
    }
    const { chosen, isTouched } = this.insurer;
    if (!isTouched && this.insurerCode === (opened[0]?.code ?? '')) return stored;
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
