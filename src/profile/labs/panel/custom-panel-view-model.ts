import type { LabResult } from '../../model/lab-results';
import type { LabFormServices } from '../lab-entry-view-model';
import type { LabResultsService } from '../lab-results-service';
import { type LabRow, rowsOfCustomPanel, valuesOfCustomRows } from '../rules/lab-rows';
import { StoredPanelViewModel } from './stored-panel-view-model';

/** A stored panel whose tests came from a lab sheet. It is saved when it is left. */
export class CustomPanelViewModel extends StoredPanelViewModel {
  constructor(services: LabFormServices, labs: LabResultsService, result: LabResult) {
    super(services, labs, result);
    this.showTests(rowsOfCustomPanel(result.values));
    this.keepEntries();
  }

  /** The service keeps the day of a lab sheet as it was added. */
  override get canChangeDate(): boolean {
    return false;
  }

  protected valuesIn({ values = [] }: LabResult): string[] {
    return values.map(({ value }) => value);
  }

  protected send(items: LabRow[]): Promise<LabResult> {
    return this.labs.updateCustomPanel(valuesOfCustomRows(items), this.result._id);
  }
}
