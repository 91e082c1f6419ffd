/*
 * Lets the user pick tests from a catalogue panel and stores a new panel with them. `load` fetches
 * the panel before the private constructor runs, so the tests are there from the start. The
 * toggles change only a list of codes, which `add` turns back into catalogue items, sends with
 * empty values, and hands to the view model of the stored panel.
 */
import { texts } from '../../../localization';
import { ScreenForm } from '../../../shell/forms/screen-form';
import type { Services } from '../../../shell/services';
import type { LabCatalogItem } from '../../model/lab-results';
import type { LabResultsService } from '../lab-results-service';
import { CataloguePanelViewModel } from '../panel/catalogue-panel-view-model';
import { labResultViews } from '../views';

/** View model for selecting the tests of a new panel. */
export class LabPanelPickerViewModel extends ScreenForm<keyof Services> {
  /** codes of the selected tests, in the order of selection */
  selectedItems: string[] = [];
  readonly items: LabCatalogItem[];

  private constructor(
    services: Services,
    private readonly labs: LabResultsService,
    readonly panel: LabCatalogItem,
  ) {
    super(services);
    this.items = panel.children ?? [];
  }

  static async load(
    services: Services,
    labs: LabResultsService,
    { id }: LabCatalogItem,
  ): Promise<LabPanelPickerViewModel> {
    return new LabPanelPickerViewModel(services, labs, await services.labCatalogue.fetchPanelItems(id));
  }

  get title(): string {
    return this.panel.panel ?? texts.labPanels;
  }

  get allSelected(): boolean {
    // Comparing the counts is enough, because the toggles are meant to take codes from `items`.
    // With 2 of 3 tests selected this is false, so `toggleAll` selects all 3. A panel without
    // tests counts as fully selected.
    return this.selectedItems.length === this.items.length;
  }

  get selectText(): string {
    return this.allSelected ? texts.selectNone : texts.selectAll;
  }

  isSelected({ loinc }: LabCatalogItem): boolean {
    return this.selectedItems.includes(loinc.id);
  }

  toggle(item: LabCatalogItem): void {
    const { id } = item.loinc;
    if (this.isSelected(item)) this.selectedItems = this.selectedItems.filter((other) => other !== id);
    else this.selectedItems.push(id);
  }

  toggleAll(): void {
    this.selectedItems = this.allSelected ? [] : this.items.map(({ loinc }) => loinc.id);
  }

  async add(): Promise<void> {
    const { dialogs, loadingTool, viewService } = this.services;
    if (!this.selectedItems.length) {
      void dialogs.showMessage(texts.selectLabResults);
      return;
    }
    // Keeps the order of selection: picking the third test and then the first sends them in that
    // order.
    const chosen = this.selectedItems.map((code) => this.items.find(({ loinc }) => loinc.id === code)!);
    const values = chosen.map(({ id, _id }) => ({ id, value: '', _id }));
    const { id, loinc } = this.panel;
    await this.submit(async () => {
      const name = loinc.longName || loinc.component;
      const result = await loadingTool.guardSlowSave(this.labs.addPanel({ id, name, values }));
      return () => {
        // If the user has opened another view meanwhile, the new panel isn't opened. It is in the list of results.
        if (viewService.getCurrentViewModel() !== this) return void viewService.leave(this, 2);
        // Given `chosen`, the constructor builds the rows from these items, so no call of `load`
        // is needed. The title of this screen replaces the name in the result.
        const panel = new CataloguePanelViewModel(this.services, this.labs, { ...result, name: this.title }, chosen);
        viewService.navigateToView(labResultViews.panel, panel);
      };
    });
  }
}
