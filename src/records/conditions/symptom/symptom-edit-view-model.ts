/*
 * Shows one symptom by looking up its condition and then the symptom by id on each access, and
 * remembers what was found last. Changes aren't made here but passed to the condition module. The
 * base class uses `isKept` to leave the view once the symptom is gone from an active condition.
 */
import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import type { SheetAction } from '../../../toolkit';
import { BaseItemViewModel } from '../../core/base-item-view-model';
import { notLater } from '../../core/entity-module';
import { pastOccurrences } from '../../core/shown-children';
import type { Condition, Symptom } from '../../model/condition';
import type { Severity } from '../../model/severity';
import type { ConditionModule } from '../condition-module';

/** View of one symptom: its severity, its start, and its earlier occurrences. */
export class SymptomEditViewModel extends BaseItemViewModel<Symptom> {
  // Last known condition and symptom. They stay visible if another device deletes them.
  #condition: Condition;
  #symptom: Symptom;

  constructor(
    private readonly records: Pick<Services, 'conditionRecords' | 'dialogs' | 'navigation' | 'user' | 'viewService'>,
    private readonly module: ConditionModule,
    condition: Condition,
    symptom: Symptom,
  ) {
    // The base class checks whether the symptom still exists each time the active conditions
    // report a read.
    super(records, records.conditionRecords.active);
    [this.#condition, this.#symptom] = [condition, symptom];
  }

  /**
   * Replaces the remembered symptom if the condition still contains one with its id, and otherwise
   * returns the old one. A result therefore doesn't prove that the symptom still exists.
   */
  get item(): Symptom {
    this.#symptom = this.#parent.symptoms.find(({ _id }) => _id === this.#symptom._id) ?? this.#symptom;
    return this.#symptom;
  }

  get isParentActive(): boolean {
    return this.#parent.isActive;
  }

  /**
   * Asks the records directly, because `item` and `#parent` fall back to remembered versions and
   * would hide a deletion. False if either the condition or the symptom is gone.
   */
  protected get isKept(): boolean {
    const condition = this.records.conditionRecords.find(this.#condition._id);
    return Boolean(condition?.symptoms.some(({ _id }) => _id === this.#symptom._id));
  }

  get severity(): Severity {
    return this.item.severity;
  }

  /**
   * Empty if the condition has ended or the user can't write. Otherwise an active symptom can be
   * ended or renamed, and an ended one can be recorded again. Deleting is added last, if the
   * module permits it.
   */
  get menu(): SheetAction[] {
    const { module } = this;
    if (!this.isParentActive || this.isReadOnly) return [];
    const remove = {
      text: texts.delete,
      id: 'deleteSymptom',
      cssClass: 'alert-text',
      callback: () => void module.deleteClientChildEntity(),
    };
    return [
      ...(this.isActive
        ? [
            { text: texts.noLongerObserved, callback: () => void module.markClientChildEntityAsComplete() },
            { text: texts.change, callback: () => module.changeChildEntityName() },
          ]
        : [{ text: texts.occurringAgain, callback: () => void module.recreateSymptom() }]),
      ...(module.canDelete ? [remove] : []),
    ];
  }

  openMenu(press?: Event): void {
    this.module.openSymptomMenu(press);
  }

  setSeverity(severity: Severity): void {
    void this.module.changeSymptomSeverity(severity);
  }

  setStartDate(date: Date | null): void {
    void this.module.changeChildEntityDateCreated(notLater(date));
  }

  protected get pastOccurrences(): Symptom[] {
    return pastOccurrences(this.#parent.symptoms, this.item);
  }

  get #parent(): Condition {
    this.#condition = this.records.conditionRecords.find(this.#condition._id) ?? this.#condition;
    return this.#condition;
  }
}
