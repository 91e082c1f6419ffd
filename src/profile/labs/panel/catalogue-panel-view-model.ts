import { calendar } from '../../../localization';
import type { LabCatalogItem, LabResult } from '../../model/lab-results';
import type { LabFormServices } from '../lab-entry-view-model';
import type { LabResultsService } from '../lab-results-service';
import { type LabRow, rowOfTest, rowsOfPanel, valuesOfRows } from '../rules/lab-rows';
import type { LabTestEntry } from '../test/lab-test-view-model';
import { StoredPanelViewModel } from './stored-panel-view-model';

/** View model of a stored panel from the catalogue. Each value is saved when the user leaves the screen of its test. */
export class CataloguePanelViewModel extends StoredPanelViewModel {
  /** `chosen`: the tests that the patient has selected for a panel that was just added */
  constructor(services: LabFormServices, labs: LabResultsService, result: LabResult, chosen?: LabCatalogItem[]) {
    super(services, labs, result);
    if (chosen) {
      this.dateCreated = calendar.now();
      this.showTests(chosen.map((item) => rowOfTest(item)));
      // "Back" skips two screens: the selection of tests, and the selection of the panel.
      this.steps.back = 3;
    } else this.keepEntries();
  }

  override async load(): Promise<void> {
    const { dialogs, labCatalogue, navigation } = this.services;
    this.isLoading = true;
    this.hasFailed = false;
    try {
      const reading = labCatalogue.fetchPanelItems(this.result.id);
      await navigation.guardSlowPromise(reading);
      this.showTests(rowsOfPanel(await reading, this.result.values));
      this.keepEntries();
    } catch (error) {
      this.hasFailed = true;
      void dialogs.showMessage(error);
    }
    this.isLoading = false;
  }

  protected valuesIn({ values = [] }: LabResult): string[] {
    return this.items.map((row) => values.find(({ id }) => id === row.id)?.value ?? '');
  }

  protected override async take(index: number, { value }: LabTestEntry): Promise<boolean> {
    const { items } = this;
    this.items = this.itemsWith(index, { itemValue: value, isPanel: true });
    let isSaved = false;
    try {
      isSaved = await this.save();
    } finally {
      // If the new value wasn't saved, the panel shows the old value again. The new value stays in the field on the
      // screen of the single lab test.
      if (!isSaved) this.items = items;
    }
    if (isSaved) this.keepEntries();
    return isSaved;
  }

  /** Sends all values of the panel. Values of tests that the catalogue no longer has stay unchanged. */
  protected send(items: LabRow[], date: Date, stored: LabResult): Promise<LabResult> {
    const others = (stored.values ?? []).filter(({ id }) => !items.some((row) => row.id === id));
    return this.labs.updatePanelValues(this.result._id, [...valuesOfRows(items), ...others], date);
  }
}
