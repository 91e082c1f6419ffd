import type { LabResult } from '../../model/lab-results';
import type { EntryServices } from '../lab-entry-view-model';
import type { LabResultsService } from '../lab-results-service';
import { rowsOfCustomPanel, valuesOfCustomRows } from '../rules/lab-rows';
import { LabPanelViewModel } from './lab-panel-view-model';

/** A stored panel whose tests came from a lab sheet. It is saved as a whole when it is left. */
export class CustomPanelViewModel extends LabPanelViewModel {
  readonly #id: string;

  constructor(services: EntryServices, labs: LabResultsService, result: LabResult) {
    super(services, labs);
    this.#id = result._id;
    this.show(result);
    this.items = rowsOfCustomPanel(result.values);
    this.keepEntries();
  }

  /** The service keeps the day of a lab sheet as it was added. */
  override get canChangeDate(): boolean {
    return false;
  }

  protected save(): Promise<unknown> {
    return this.labs.updateCustomPanel(valuesOfCustomRows(this.items), this.#id);
  }
}
