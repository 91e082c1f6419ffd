/*
 * Turns a scan into rows that can be edited and selected, and sends them as a new custom panel.
 * The constructor copies the scan and fills the title and rows, `toggle` and the inherited `take`
 * change the rows, and `save` sends just the selected ones.
 */
import { texts } from '../../../localization';
import { plainCopy } from '../../../toolkit';
import type { LabSheetScan } from '../../model/lab-results';
import { addResult, type LabFormServices } from '../lab-entry-view-model';
import type { LabResultsService } from '../lab-results-service';
import { type LabRow, rowsOfSheet, valuesOfCustomRows } from '../rules/lab-rows';
import { LabPanelViewModel } from './lab-panel-view-model';

/** View model of a scanned lab sheet before it is added. */
export class ScannedPanelViewModel extends LabPanelViewModel {
  override readonly isScanned = true;
  readonly #scan: LabSheetScan;

  constructor(services: LabFormServices, labs: LabResultsService, scan: LabSheetScan) {
    super(services, labs);
    this.#scan = plainCopy(scan);
    this.title = scan.name;
    this.items = rowsOfSheet(scan);
    // "Back" and "Add" skip the screen where the scan has started.
    this.steps = { back: 2, added: 2 };
  }

  override get addVisible(): boolean {
    return this.canChange;
  }

  toggle(row: LabRow): void {
    // Changes the row in place, so `row` must be the object that `items` holds now. An edit
    // through `take` replaces that object with a copy.
    row.selected = !row.selected;
  }

  protected override hasProblem(): boolean {
    const isNamed = Boolean(this.title.trim());
    if (!isNamed) this.refuse('title', texts.invalidNameMessage);
    const isChosen = this.items.some(({ selected }) => selected);
    // If both are missing, only the name is refused here, and the message about the selection
    // waits until there is a name.
    if (isNamed && !isChosen) void this.services.dialogs.showMessage(texts.selectLabResults);
    return !isNamed || !isChosen;
  }

  protected save(): Promise<boolean> {
    const values = valuesOfCustomRows(this.items.filter(({ selected }) => selected));
    const panel = { ...this.#scan, panel: this.title.trim() };
    return addResult(this.services, this.labs.addCustomPanel(values, this.dateCreated, panel, this));
  }
}
