import type { LabResult } from '../../model/lab-results';
import type { LabFormServices } from '../lab-entry-view-model';
import type { LabResultsService } from '../lab-results-service';
import { type LabRow, rowsOfCustomPanel, valuesOfCustomRows } from '../rules/lab-rows';
import { StoredPanelViewModel } from './stored-panel-view-model';

/** View model of a stored panel whose tests come from a lab sheet. It is saved when the user leaves it. */
export class CustomPanelViewModel extends StoredPanelViewModel {
  constructor(services: LabFormServices, labs: LabResultsService, result: LabResult) {
    super(services, labs, result);
    this.showTests(rowsOfCustomPanel(result.values));
    this.keepEntries();
  }

  /** The date can't be changed, because the request that saves a custom panel contains only its tests and their
   *  values. */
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
