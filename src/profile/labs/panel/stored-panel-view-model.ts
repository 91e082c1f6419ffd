import { parseDate } from '../../../localization';
import { chosen, type RecordForm, saveOwnChanges } from '../../../shell/forms/record-form';
import { plainCopy } from '../../../toolkit';
import type { LabResult } from '../../model/lab-results';
import type { LabFormServices } from '../lab-entry-view-model';
import type { LabResultsService } from '../lab-results-service';
import type { LabRow } from '../rules/lab-rows';
import { LabPanelViewModel } from './lab-panel-view-model';

/** Entries of a panel's form: the date under the key "date", and the name and value of each test under its index. */
type PanelEntries = Record<string, string>;

const entriesOf = (date: Date | null, rows: LabRow[], values: string[]): PanelEntries => ({
  ...Object.fromEntries(rows.map(({ name }, index) => [index, values[index] ? `${name}: ${values[index]}` : ''])),
  date: date?.toISOString() ?? '',
});

/** Base class for panels that the service has stored. */
export abstract class StoredPanelViewModel extends LabPanelViewModel implements RecordForm<PanelEntries, LabResult> {
  /** latest known result: from the opening of the screen, from a save, or from another device */
  protected result: LabResult;
  opened: PanelEntries = {};
  readonly words = { date: chosen } as const;

  constructor(services: LabFormServices, labs: LabResultsService, result: LabResult) {
    super(services, labs);
    this.result = plainCopy(result);
    this.show(result);
    this.track(() => services.profileService.bind('profileUpdated', () => this.#follow()));
  }

  onViewShown(): void {
    this.#follow();
  }

  /** Returns the values of a result, in the order of the panel's rows. */
  protected abstract valuesIn(result: LabResult): string[];
  protected abstract send(items: LabRow[], date: Date, stored: LabResult): Promise<LabResult>;

  /** Shows the tests of the panel, and remembers their stored values for finding the user's changes later. */
  protected showTests(items: LabRow[]): void {
    this.items = items;
    this.opened = this.entriesOf(this.result);
  }

  entriesOf(result: LabResult): PanelEntries {
    return entriesOf(parseDate(result.dateCreated), this.items, this.valuesIn(result));
  }

  get entered(): PanelEntries {
    const values = this.items.map(({ itemValue }) => itemValue);
    return entriesOf(this.dateCreated, this.items, values);
  }

  readStored(): Promise<LabResult> {
    return this.labs.readResult(this.result._id);
  }

  async saveChanges(changes: PanelEntries, stored: LabResult): Promise<void> {
    const items = this.#itemsOf(stored, changes);
    const dateCreated = ('date' in changes ? undefined : parseDate(stored.dateCreated)) ?? this.dateCreated;
    this.result = await this.send(items, dateCreated, stored);
    // Updates the screen, because another device may have changed this panel as well.
    Object.assign(this, { dateCreated, items });
  }

  protected async save(): Promise<boolean> {
    const isSaved = await saveOwnChanges(this, this.services);
    if (isSaved) this.opened = this.entered;
    return isSaved;
  }

  /** Returns the panel's rows. A row in `changes` keeps the value that the user has entered, and each other row gets
   *  its value from `stored`. */
  #itemsOf(stored: LabResult, changes: PanelEntries = {}): LabRow[] {
    const values = this.valuesIn(stored);
    return this.items.map((row, index) => (index in changes ? row : { ...row, itemValue: values[index]! }));
  }

  /** Shows changes from another device, unless the user has changed something here or has opened a test of this
   *  panel. */
  #follow(): void {
    const { labs, services } = this;
    const isUntouched = services.viewService.getCurrentViewModel() === this && !this.hasUnsavedChanges();
    const stored =
      isUntouched && labs.isOfActivePerson && labs.getLabResults().find(({ _id }) => _id === this.result._id);
    if (!stored) return;
    this.result = plainCopy(stored);
    this.show(stored);
    this.showTests(this.#itemsOf(stored));
    this.keepEntries();
  }
}
