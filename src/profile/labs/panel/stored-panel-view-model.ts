import { parseDate } from '../../../localization';
import { type RecordForm, saveOwnChanges } from '../../../shell/forms/record-form';
import { plainCopy } from '../../../toolkit';
import type { LabResult } from '../../model/lab-results';
import type { EntryServices } from '../lab-entry-view-model';
import type { LabResultsService } from '../lab-results-service';
import type { LabRow } from '../rules/lab-rows';
import { LabPanelViewModel } from './lab-panel-view-model';

/** The day, and each value by the place of its test. */
type PanelEntries = Record<string, string>;

const entriesOf = (date: string, values: string[]): PanelEntries => ({
  ...Object.fromEntries(values.map((value, index) => [index, value])),
  date,
});

/** A panel that the service has. It takes all values together, so those that weren't changed here are read anew. */
export abstract class StoredPanelViewModel extends LabPanelViewModel implements RecordForm<PanelEntries> {
  /** what the screen began with, or has saved last */
  protected result: LabResult;
  /** what was read before a save */
  protected stored: LabResult;

  constructor(services: EntryServices, labs: LabResultsService, result: LabResult) {
    super(services, labs);
    this.result = plainCopy(result);
    this.stored = this.result;
    this.show(result);
  }

  /** one for each row */
  protected abstract valuesIn(result: LabResult): string[];
  protected abstract send(items: LabRow[], date: Date): Promise<LabResult>;

  get opened(): PanelEntries {
    return this.#entriesOf(this.result);
  }

  get entered(): PanelEntries {
    const values = this.items.map(({ itemValue }) => itemValue);
    return entriesOf(this.dateCreated.toISOString(), values);
  }

  async readStored(): Promise<PanelEntries> {
    this.stored = await this.labs.readResult(this.result._id);
    return this.#entriesOf(this.stored);
  }

  /** The screen shows what the service has then. */
  async saveChanges(changes: PanelEntries, stored: PanelEntries): Promise<void> {
    const saved = { ...stored, ...changes };
    const items = this.items.map((row, index) => ({ ...row, itemValue: saved[index]! }));
    const dateCreated = parseDate(saved.date) ?? this.dateCreated;
    this.result = await this.send(items, dateCreated);
    Object.assign(this, { dateCreated, items });
  }

  textOf(name: string, stored: PanelEntries): string | undefined {
    const row = this.items[Number(name)];
    return row && stored[name] && `${row.name}: ${stored[name]}`;
  }

  protected save(): Promise<boolean> {
    return saveOwnChanges(this, this.services);
  }

  #entriesOf(result: LabResult): PanelEntries {
    return entriesOf(parseDate(result.dateCreated)?.toISOString() ?? '', this.valuesIn(result));
  }
}
