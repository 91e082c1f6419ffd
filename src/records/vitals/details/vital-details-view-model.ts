import { computed, markRaw } from 'vue';
import { config } from '../../../config';
import { texts } from '../../../localization';
import { type PatientProfile, readPersonShown } from '../../../profile';
import { ScreenForm } from '../../../shell/forms/screen-form';
import type { Services } from '../../../shell/services';
import { isHidden } from '../../../shell/user/is-hidden';
import type { Chart } from '../../../widgets/charts/chart';
import { AddVitalViewModel } from '../add/add-vital-view-model';
import { consts } from '../consts';
import type { Vital, VitalName } from '../model/vital';
import { unitOf, vitals } from '../model/vitals';
import { type Indicator, indicatorsOf } from '../rules/indicators';
import { type Period, spanOf } from '../rules/period';
import { type HistoryEntry, historyOf, readingsOf, recentOf } from '../rules/readings';
import { trendChart } from '../rules/trend-chart';
import { addVitalViews } from '../views';

/** Settings about units in a clinic's edition. */
interface UnitConfig {
  defaultUnits?: { allowUserToChangeUnits?: boolean };
}

/** View of one vital sign: a chart of a period, and figures such as the average. */
export class VitalDetailsViewModel extends ScreenForm<keyof Services> {
  readonly vital: Vital;
  periodIndex: Period;
  /** Undefined if there is nothing to draw. If the period itself has no reading, the chart shows the last reading
   *  before the period, which is still valid. */
  chart?: Chart;
  /** arguments from which the indicators are calculated */
  source?: Parameters<typeof indicatorsOf>;
  unit: 0 | 1 = 0;
  /** true if the height or the weight is missing for the body mass index, and the user can add it */
  lacksMeasures = false;
  /** true while older readings are being read from the archive */
  isLoading = false;
  /** true if readings from the archive are missing in the chart, because they couldn't be read */
  isPartial = false;
  /** id of the record that the chart shows */
  #shownId?: string;
  /** number of calls of `rebind`; only the latest call shows its result */
  #turn = 0;

  /** figures beside the chart; calculated only when they are rendered, so that the chart appears first */
  readonly #indicators = computed(() => (this.source ? indicatorsOf(...this.source) : []));
  #config?: UnitConfig;

  /** Returns the view model class for a vital sign. A clinic's scripts can replace the class of a single vital sign. */
  static classOf = (_name: VitalName): typeof VitalDetailsViewModel => VitalDetailsViewModel;
  /** Reads the settings about units. A clinic's scripts can replace this function. */
  static readConfig = async ({ user }: Pick<Services, 'user'>): Promise<UnitConfig | undefined> => ({
    defaultUnits: (await user.getFeatureFlag('defaultUnits')) as UnitConfig['defaultUnits'],
  });

  protected constructor(
    services: Services,
    name: VitalName,
    private readonly periods: Partial<Record<VitalName, Period>>,
  ) {
    super(services);
    this.vital = markRaw(vitals[name]);
    this.periodIndex = periods[name] ?? consts.TIME_PERIOD.DAY;
    const { profileService } = services;
    this.track(() => profileService.bind('profileUpdated', () => this.rebind()));
    this.track(() => profileService.bind('profilePropertyChanged', () => this.rebind()));
  }

  /** Reads the record of the person who is shown, and then creates the view model. Rejects if the record can't be
   *  read. */
  static async load(
    services: Services,
    name: VitalName,
    periods: Partial<Record<VitalName, Period>> = {},
  ): Promise<VitalDetailsViewModel> {
    const [config] = await Promise.all([VitalDetailsViewModel.readConfig(services), readPersonShown(services)]);
    const Details = VitalDetailsViewModel.classOf(name);
    const details = new Details(services, name, periods);
    details.setConfig(config);
    void details.rebind();
    return details;
  }

  get canAdd(): boolean {
    return this.vital.name !== 'bodyMassIndex' && this.services.user.canWrite;
  }

  /** Returns whether the patient can choose the unit. A clinic's edition can set a fixed unit for each vital sign, or
   *  turn off the choice for the weight. */
  get canChooseUnit(): boolean {
    const { name, unitField } = this.vital;
    if (!unitField || (config.featuresConfig.defaultUnits?.[unitField] ?? null) !== null) return false;
    return name !== 'weight' || this.#config?.defaultUnits?.allowUserToChangeUnits !== false;
  }

  get indicators(): Indicator[] {
    return this.#indicators.value;
  }

  setConfig(config?: UnitConfig): void {
    this.#config = config;
  }

  get partialText(): string {
    return this.services.user.isShare ? texts.shareVitalsArchiveOffline : texts.vitalsArchiveOffline;
  }

  get emptyText(): string {
    return isHidden(this.services.user, 'profile') ? texts.notShared : texts.noActivityRecorded;
  }

  /** Shows the present record. Reads older readings from the archive first, if the period needs them. */
  async rebind(): Promise<void> {
    const { profileService, vitalArchive } = this.services;
    const { vital } = this;
    const record = profileService.current ?? {};
    const { start } = spanOf(this.periodIndex);
    const turn = ++this.#turn;
    this.isPartial = false;
    this.isLoading = vitalArchive.isNeeded(vital, record, start);
    if (!this.isLoading) return this.#show(record);
    // The old chart stays until the archive was read, unless it is about another person.
    if (record._id !== this.#shownId) this.chart = undefined;
    let history = historyOf(vital, record);
    let isPartial = false;
    try {
      history = await vitalArchive.historySince(vital, record, start);
    } catch {
      isPartial = true;
    }
    if (turn !== this.#turn) return;
    this.isLoading = false;
    this.isPartial = isPartial;
    this.#show(record, history);
  }

  onPeriodSelected(period: Period): void {
    this.periodIndex = period;
    this.periods[this.vital.name] = period;
    void this.rebind();
  }

  /** Changes the unit. If that can't be stored, it is changed back. */
  async selectUnit(unit: 0 | 1): Promise<void> {
    const { unitField } = this.vital;
    if (!unitField || unit === this.unit) return;
    const before = this.unit;
    await this.submit(async () => {
      this.unit = unit;
      try {
        await this.services.profileService.updateProfile(unitField, unit);
      } catch (error) {
        this.unit = before;
        throw error;
      }
    });
  }

  onAddVitalTapped(): void {
    const { name } = this.vital;
    if (name === 'bodyMassIndex') return;
    const Addition = AddVitalViewModel.classOf(name);
    const reading = new Addition(this.services, this.vital, this.canChooseUnit);
    this.services.viewService.navigateToView(addVitalViews[name], reading);
  }

  onGoToEditProfile(): void {
    void this.services.moduleService.getModuleByName('vitals')!.onGoToEditProfile();
  }

  #show(record: PatientProfile, history: HistoryEntry[] = historyOf(this.vital, record)): void {
    const { periodIndex, vital } = this;
    const span = spanOf(periodIndex);
    const readings = readingsOf(vital, record, recentOf(history, span.start));
    const chart = trendChart(vital, record, readings, span);
    this.#shownId = record._id;
    this.unit = unitOf(vital, record);
    this.lacksMeasures =
      vital.name === 'bodyMassIndex' && this.services.user.canWrite && !(record.height && record.weight);
    this.chart = chart && markRaw(chart);
    this.source = markRaw([vital, record, readings, periodIndex]);
  }
}
