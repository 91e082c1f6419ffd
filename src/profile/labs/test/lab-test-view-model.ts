import { calendar, texts } from '../../../localization';
import { type RecordForm, saveOwnChanges } from '../../../shell/forms/record-form';
import { LabEntryViewModel, type LabFormServices } from '../lab-entry-view-model';
import { type LabRow, parseText } from '../rules/lab-rows';

export interface LabTestEntry {
  name: string;
  value: string;
  date: Date;
}

interface Options {
  /** explanations of the test that are written for patients */
  aboutInfo?: string[];
  /** date of a single test; missing for a test of a panel, because only the panel has a date */
  date?: Date;
  /** true: "Add" stores the test; false: the test is stored when the user leaves the screen */
  isNew?: boolean;
  /** true if the name can be changed, because it was just read from a lab sheet */
  canRename?: boolean;
  /** Reads a stored single test again before a save, because another device may have changed it. */
  read?(): Promise<LabTestEntry>;
  /** Saves what the user has entered. Resolves with false if the user wants to stay on this screen. */
  save(entry: LabTestEntry): Promise<boolean>;
}

/** View model for the value of one test. The test can be a part of a panel. */
export class LabTestViewModel extends LabEntryViewModel implements RecordForm<LabTestEntry> {
  name: string;
  itemValue: string;
  dateCreated: Date;
  readonly units: string;
  readonly curated: string;
  readonly aboutInfo: string[];
  readonly isStartDateVisible: boolean;
  readonly canRename: boolean;
  readonly #isNew: boolean;
  /** The value that the test had when this screen was opened. Empty if the test isn't stored yet. A stored value can't
   *  be deleted here: if the user empties the field, the test keeps this value. */
  readonly #storedValue: string;
  opened: LabTestEntry;
  readonly #options: Pick<Options, 'read' | 'save'>;

  constructor(services: LabFormServices, row: LabRow, { aboutInfo = [], date, isNew = false, ...options }: Options) {
    super(services);
    this.name = row.name;
    this.itemValue = row.itemValue;
    this.units = row.units;
    this.curated = row.curated && parseText(row.curated);
    this.aboutInfo = aboutInfo;
    this.dateCreated = date ?? calendar.now();
    this.isStartDateVisible = Boolean(date);
    this.#isNew = isNew;
    this.canRename = options.canRename ?? false;
    this.#storedValue = this.canRename ? '' : row.itemValue;
    this.#options = options;
    this.opened = this.entered;
    if (isNew) this.steps.added = 2;
    this.keepEntries();
  }

  get addVisible(): boolean {
    return this.#isNew && this.canChange;
  }

  protected get formEntries(): LabTestEntry {
    return this.entered;
  }

  get entered(): LabTestEntry {
    return { name: this.name, value: this.itemValue.trim() || this.#storedValue, date: this.dateCreated };
  }

  protected override hasProblem(): boolean {
    const isEmpty = !this.entered.value;
    if (isEmpty) this.refuse('itemValue', texts.enterValue);
    return isEmpty;
  }

  protected save(): Promise<boolean> {
    return this.#options.read ? saveOwnChanges(this, this.services) : this.#options.save(this.entered);
  }

  async readStored(): Promise<LabTestEntry> {
    return this.#options.read?.() ?? this.opened;
  }

  saveChanges(changes: Partial<LabTestEntry>, stored: LabTestEntry): Promise<boolean> {
    return this.#options.save({ ...stored, ...changes });
  }
}
