/*
 * Fetches the treatments grouped by condition, then shows the conditions ranked by average
 * efficiency. The report and its options form share one `TreatmentEfficiencyService`: the form
 * writes the chosen ids there and triggers `filter`, and the report ranks the rows again without
 * another request. Clicking an entry opens its details from data that is already loaded.
 */
import type { Services } from '../../../shell/services';
import { ReportViewModel } from '../frame/report-view-model';
import { efficiencyDetailsView, efficiencyOptionsView } from '../views';
import type { ConditionEntry } from './efficiency-rules';
import { TreatmentEfficiencyDetailsViewModel } from './treatment-efficiency-details-view-model';
import { TreatmentEfficiencyOptionsViewModel } from './treatment-efficiency-options-view-model';
import { TreatmentEfficiencyService } from './treatment-efficiency-service';

/** Report that lists conditions by how well their treatments worked. */
export class TreatmentEfficiencyReportViewModel extends ReportViewModel {
  /** number of treatments that are named for each condition */
  readonly treatmentsCount = 3;
  badgeVisible = false;
  conditions: ConditionEntry[] = [];
  readonly #efficiency: TreatmentEfficiencyService;

  constructor(
    protected override readonly services: Pick<Services, 'navigation' | 'server' | 'site' | 'user' | 'viewService'>,
  ) {
    super(services);
    this.#efficiency = new TreatmentEfficiencyService(services);
  }

  protected async read(): Promise<void> {
    const groups = await this.#efficiency.fetch();
    this.reportAvailable = groups.length > 0;
    this.optionsVisible = groups.length > 0;
    // Depends on the fetched groups, not on the filter, so the badge stays when the user narrows
    // the list to one condition.
    this.badgeVisible = groups.length > 1;
    this.#rank();
  }

  onDetailsClick(entry: ConditionEntry): void {
    this.services.viewService.navigateToView(efficiencyDetailsView, new TreatmentEfficiencyDetailsViewModel(entry));
  }

  override onOptionsClick(): void {
    const options = new TreatmentEfficiencyOptionsViewModel(this.services, this.#efficiency);
    // `onDone` stores the new filters before it triggers this event, so `#rank` already sees them.
    options.bind('filter', () => this.#rank());
    this.services.viewService.navigateToView(efficiencyOptionsView, options);
  }

  /**
   * Needs the rows from `fetch`; before that the list is empty.
   */
  #rank(): void {
    this.conditions = this.#efficiency.conditionsData(this.treatmentsCount);
  }
}
