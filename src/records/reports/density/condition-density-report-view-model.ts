import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import type { Chart } from '../../../widgets/charts/chart';
import { ReportViewModel } from '../frame/report-view-model';
import { conditionShares, type YearShares } from './condition-days';

/** Report on how much of each month the patient was ill, one year at a time. */
export class ConditionDensityReportViewModel extends ReportViewModel {
  currentYear = 0;
  shares = new Map<number, YearShares>();

  constructor(protected override readonly services: Pick<Services, 'server' | 'site' | 'user' | 'viewService'>) {
    super(services);
  }

  protected async read(): Promise<void> {
    this.shares = conditionShares(await this.services.server.condition.getAll({ select: 'dateCreated dateUpdated' }));
    this.reportAvailable = this.shares.size > 0;
    this.currentYear = this.endYear;
  }

  get startYear(): number {
    return Math.min(...this.shares.keys());
  }

  get endYear(): number {
    return Math.max(...this.shares.keys());
  }

  get isPreviousDisabled(): boolean {
    return this.currentYear <= this.startYear;
  }

  get isNextDisabled(): boolean {
    return this.currentYear >= this.endYear;
  }

  /** Returns the chart of the chosen year. It has no columns if the patient wasn't ill in that year. */
  get chart(): Chart {
    const name = texts.healthConditionsPeaks;
    const values = this.shares.get(this.currentYear) ?? texts.months.map(() => null);
    return {
      name,
      labels: texts.months,
      series: [{ name, kind: 'column', values }],
      scale: { min: 0, max: 100, step: 50, unit: '%' },
    };
  }

  previousYear(): void {
    if (!this.isPreviousDisabled) this.currentYear--;
  }

  nextYear(): void {
    if (!this.isNextDisabled) this.currentYear++;
  }
}
