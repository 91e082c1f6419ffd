import { plainCopy } from '../../../toolkit';
import type { LabCatalogItem, LabResult, LabResultValue } from '../../model/lab-results';
import type { EntryServices } from '../lab-entry-view-model';
import type { LabResultsService } from '../lab-results-service';
import { type LabRow, rowOfTest, rowsOfPanel, valuesOfRows } from '../rules/lab-rows';
import type { LabTestEntry } from '../test/lab-test-view-model';
import { LabPanelViewModel } from './lab-panel-view-model';

/** A stored panel of the catalogue. Each value is saved as soon as it was given. */
export class CataloguePanelViewModel extends LabPanelViewModel {
  #result: LabResult;
  /** values of tests that the catalogue no longer has: they go along unchanged */
  #others: LabResultValue[] = [];

  /** `chosen`: the tests of a panel that was just added, as the patient has chosen them */
  constructor(services: EntryServices, labs: LabResultsService, result: LabResult, chosen?: LabCatalogItem[]) {
    super(services, labs);
    this.#result = plainCopy(result);
    this.show(result);
    if (chosen) {
      this.dateCreated = new Date();
      this.items = chosen.map((item) => rowOfTest(item));
      // Past the choice of its tests and that of the panel.
      this.steps.back = 3;
    } else this.keepEntries();
  }

  override async load(): Promise<void> {
    const { dialogs, labCatalogue, navigation } = this.services;
    const { id, values } = this.#result;
    this.isLoading = true;
    this.hasFailed = false;
    try {
      const reading = labCatalogue.fetchPanelItems(id);
      await navigation.guardSlowPromise(reading);
      this.items = rowsOfPanel(await reading, values);
      const shown = new Set(this.items.map((row) => row.id));
      this.#others = values.filter((value) => !shown.has(value.id));
      this.keepEntries();
    } catch (error) {
      this.hasFailed = true;
      void dialogs.showMessage(error);
    }
    this.isLoading = false;
  }

  protected override async take(index: number, { value }: LabTestEntry): Promise<void> {
    await this.#send(this.itemsWith(index, { itemValue: value, isPanel: true }));
    this.keepEntries();
  }

  protected save(): Promise<unknown> {
    return this.#send(this.items);
  }

  /** The screen shows what the service has. */
  async #send(items: LabRow[]): Promise<void> {
    const values = [...valuesOfRows(items), ...this.#others];
    this.#result = await this.labs.updatePanelValues(this.#result._id, values, this.dateCreated);
    this.items = items;
  }
}
