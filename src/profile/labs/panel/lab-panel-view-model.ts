import { calendar, parseDate, texts } from '../../../localization';
import type { LabResult } from '../../model/lab-results';
import { LabEntryViewModel, type LabFormServices } from '../lab-entry-view-model';
import type { LabResultsService } from '../lab-results-service';
import type { LabRow } from '../rules/lab-rows';
import { type LabTestEntry, LabTestViewModel } from '../test/lab-test-view-model';
import { labResultViews } from '../views';

/** Base class of view models for a panel: its tests with their values. */
export abstract class LabPanelViewModel extends LabEntryViewModel {
  items: LabRow[] = [];
  title = '';
  dateCreated = calendar.now();
  /** true while the tests are loading */
  isLoading = false;
  hasFailed = false;
  /** True for a scanned lab sheet that isn't stored yet. The patient can edit its name, and selects the lab tests to
   *  add. */
  readonly isScanned: boolean = false;

  constructor(
    services: LabFormServices,
    protected readonly labs: LabResultsService,
  ) {
    super(services);
  }

  get addVisible(): boolean {
    return false;
  }

  get canChangeDate(): boolean {
    return this.canChange;
  }

  /** Subclasses load the panel's tests here, unless they have them from the start. */
  async load(): Promise<void> {}

  openTest(row: LabRow): void {
    const index = this.items.indexOf(row);
    this.services.viewService.navigateToView(labResultViews.info, async () => {
      const aboutInfo = await this.services.labCatalogue.fetchRefsInfo(row.refs);
      const save = (entry: LabTestEntry) => this.take(index, entry);
      return new LabTestViewModel(this.services, row, { aboutInfo, canRename: this.isScanned, save });
    });
  }

  protected get formEntries(): unknown {
    return [this.title, this.dateCreated, this.items];
  }

  /** `index` identifies the test, because several tests may have the same name. */
  protected async take(index: number, { name, value }: LabTestEntry): Promise<boolean> {
    this.items = this.itemsWith(index, { name, itemValue: value });
    return true;
  }

  protected itemsWith(index: number, change: Partial<LabRow>): LabRow[] {
    return this.items.map((row, at) => (at === index ? { ...row, ...change } : row));
  }

  protected show({ name, dateCreated }: LabResult): void {
    this.title = name || texts.labPanels;
    this.dateCreated = parseDate(dateCreated) ?? calendar.now();
  }
}
