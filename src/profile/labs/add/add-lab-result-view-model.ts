import { calendar, compareTexts, texts } from '../../../localization';
import { NameSearch } from '../../../shell/search/name-search';
import type { Services } from '../../../shell/services';
import type { LabCatalogItem, LabSheetScan } from '../../model/lab-results';
import { addResult } from '../lab-entry-view-model';
import type { LabResultsService } from '../lab-results-service';
import { ScannedPanelViewModel } from '../panel/scanned-panel-view-model';
import { LabPanelPickerViewModel } from '../picker/lab-panel-picker-view-model';
import { prepareRefs, rowOfTest } from '../rules/lab-rows';
import { LabTestViewModel } from '../test/lab-test-view-model';
import { labResultViews } from '../views';

export interface FoundItem extends LabCatalogItem {
  itemGroup: string;
}

const PICTURE = /\.(jpeg|jpg|png)$/;

/** View model for adding a lab result: the user chooses a test or a panel of the catalogue, or scans a lab sheet. */
export class AddLabResultViewModel extends NameSearch<FoundItem, object, LabCatalogItem> {
  /** true after the screen has been shown for the first time */
  isShown = false;
  /** values read from a scanned lab sheet, until the panel with these values opens */
  #scan?: LabSheetScan;

  constructor(
    private readonly services: Services,
    readonly service: LabResultsService,
  ) {
    super(services, { kind: 'labResults', read: inGroups });
    // Already loads the code that lets the user choose a picture of a lab sheet. If it were loaded only after the press
    // on the button, the browser could refuse to open the file picker, because too much time would have passed since
    // the press.
    services.featureParts.ready('documents').catch((error) => services.reports.trackError(error));
    void this.#showFavourites();
  }

  onViewShown(): void {
    this.isShown = true;
    this.#openScan();
  }

  /** Shows the most frequent tests while there is too little text for a search. */
  override onNameChange(text: string): void {
    super.onNameChange(text);
    if (!this.shouldShowListView && !this.items.length) void this.#showFavourites();
  }

  open(item: FoundItem): void {
    const { services, service } = this;
    if (item.panel)
      services.viewService.navigateToView(labResultViews.details, () =>
        LabPanelPickerViewModel.load(services, service, item),
      );
    else services.viewService.navigateToView(labResultViews.info, () => this.#openTest(item));
  }

  async scan(): Promise<void> {
    const { dialogs } = this.services;
    if (dialogs.checkForOffline()) return;
    let scan = await this.#tryScan();
    if (!scan) {
      const isRepeated = await dialogs.showConfirmWithOptions({
        title: texts.scanningFailed,
        message: texts.pleaseScanAgain,
        confirmButtons: texts.scanAgainButtons,
      });
      if (isRepeated && dialogs.checkForOffline()) return;
      if (isRepeated) scan = await this.#tryScan();
    }
    this.#scan = scan;
    if (scan) this.#openScan();
    else await this.#offerPicture();
  }

  /** Opens the panel of a scanned lab sheet. Does nothing while another view is open: `onViewShown` calls this again
   *  when the user comes back. */
  #openScan(): void {
    const { service, services } = this;
    const scan = this.#scan;
    if (!scan || services.viewService.getCurrentViewModel() !== this) return;
    this.#scan = undefined;
    services.viewService.navigateToView(labResultViews.panel, new ScannedPanelViewModel(services, service, scan));
  }

  /** Resolves with the values of a lab sheet, or with undefined if the sheet can't be read. In that case, `scan` asks
   *  the user whether to try again. */
  #tryScan(): Promise<LabSheetScan | undefined> {
    return this.service.scanDocument().catch(() => undefined);
  }

  async #offerPicture(): Promise<void> {
    const { dialogs, viewService } = this.services;
    if (!PICTURE.test(this.service.pickedFile)) return;
    if (!(await dialogs.showConfirm(texts.saveLabResultAsImage))) return;
    // If the picture can't be saved, `saveNewImages` shows the error. The user can then choose the picture again.
    const { server } = this.service;
    const isSaved = await this.services.imageService.saveNewImages({ server }).then(
      () => true,
      () => false,
    );
    if (isSaved) viewService.leave(this);
  }

  async #openTest({ id, loinc, ...item }: LabCatalogItem): Promise<LabTestViewModel> {
    const { service, services } = this;
    const { longName, units = '' } = loinc;
    const test = { id, name: longName };
    const aboutInfo = await services.labCatalogue.fetchRefsInfo(prepareRefs({ id, loinc, ...item }));
    return new LabTestViewModel(services, rowOfTest({ id, loinc, ...item }, '', longName), {
      aboutInfo,
      date: calendar.now(),
      isNew: true,
      save: ({ date, value }) => addResult(services, service.addTest(test, { id, value, isPanel: false, units }, date)),
    });
  }

  async #showFavourites(): Promise<void> {
    const { dialogs, labCatalogue } = this.services;
    this.isLoadingSuggestions = true;
    let items: LabCatalogItem[] = [];
    try {
      items = await labCatalogue.fetchFavoritePanels();
    } catch (error) {
      void dialogs.showMessage(error);
    }
    // If the user has started a search meanwhile, the favourites aren't shown.
    if (this.shouldShowListView) return;
    this.isLoadingSuggestions = false;
    this.items = inGroups(items);
  }
}

function inGroups(items: LabCatalogItem[]): FoundItem[] {
  const found = items.map((item) => ({ ...item, itemGroup: item.panel ? texts.labPanels : texts.labResults }));
  return found.sort((one, other) => compareTexts(one.itemGroup, other.itemGroup));
}
