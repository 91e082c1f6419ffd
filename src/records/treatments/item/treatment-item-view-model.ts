/*
 * Presents one item of a treatment to its view. The getters look the treatment and the item up by
 * id on each access and fall back to the last copies found, so the view follows changes in the
 * records and still has data after a deletion. A watch on the name fills `medicineInfos`, whose
 * length decides between one leaflet and a list. Changes to the item are handed to the module.
 */
import { watch } from 'vue';
import { format, parseDate, texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import type { SheetAction } from '../../../toolkit';
import { BaseItemViewModel } from '../../core/base-item-view-model';
import { pastOccurrences } from '../../core/shown-children';
import type { Symptom } from '../../model/condition';
import type { Treatment, TreatmentItem } from '../../model/treatment';
import { asEntered } from '../as-entered';
import type { MedicineInfo } from '../medicines/medicine-info-service';
import { isRecurring } from '../schedule';
import { datesInLines, firstLines, getScheduledDatesText } from '../schedule-text';
import type { TreatmentModule } from '../treatment-module';

/** View of one treatment item: its dates, its symptoms, and leaflets about it. */
export class TreatmentItemViewModel extends BaseItemViewModel<TreatmentItem> {
  /** medicines that match the item's name, with their leaflets */
  medicineInfos: MedicineInfo[] = [];
  /**
   * Last copies found, replaced by the `treatment` and `item` getters. Their ids are what the next
   * look-up searches for.
   */
  #treatment: Treatment;
  #item: TreatmentItem;

  constructor(
    protected override readonly services: Pick<
      Services,
      'conditionRecords' | 'dialogs' | 'navigation' | 'treatmentRecords' | 'user' | 'viewService'
    >,
    private readonly module: TreatmentModule,
    treatment: Treatment,
    item: TreatmentItem,
  ) {
    super(services, services.treatmentRecords.active);
    this.#treatment = treatment;
    this.#item = item;
    // `immediate` starts the first search as soon as the watch is set up. Later searches follow
    // only when the name changes, for example after a rename.
    this.track(() =>
      watch(
        () => this.name,
        () => this.#findLeaflets(),
        { immediate: true },
      ),
    );
  }

  get treatment(): Treatment {
    this.#treatment = this.services.treatmentRecords.find(this.#treatment._id) ?? this.#treatment;
    return this.#treatment;
  }

  /**
   * Searches the refreshed treatment, so one access updates both stored copies.
   */
  get item(): TreatmentItem {
    this.#item = this.treatment.items.find(({ _id }) => _id === this.#item._id) ?? this.#item;
    return this.#item;
  }

  get isParentActive(): boolean {
    return this.treatment.isActive;
  }

  /**
   * Reads the records directly, because the getters would answer from their old copies: for a
   * deleted treatment, `treatment` still returns the last one, with the item in it.
   */
  protected get isKept(): boolean {
    const treatment = this.services.treatmentRecords.find(this.#treatment._id);
    return Boolean(treatment?.items.some(({ _id }) => _id === this.#item._id));
  }

  protected get pastOccurrences(): TreatmentItem[] {
    return pastOccurrences(this.treatment.items, this.item);
  }

  get allSymptoms(): readonly Symptom[] {
    return this.services.conditionRecords.find(this.treatment.conditionId)?.symptoms ?? [];
  }

  getTypeName(): string {
    return texts.medicalTypes[this.item.type] ?? '';
  }

  /** Returns a list of the symptoms for which the item is taken. A symptom that came back is listed once. If there are
   *  more than two symptoms, the list has the first two and the number of the others. */
  getSymptomsText(): string {
    const ids = (this.item.symptoms ?? []).map(({ symptomId }) => symptomId);
    const names = new Map<string, string>();
    // The lower-case name is the key and the first spelling is what is shown: symptoms "Headache"
    // and "headache", both linked to the item, give the single line "Headache". The order is that
    // of the condition's symptoms, not that of the item's links.
    for (const { _id, name } of this.allSymptoms)
      if (ids.includes(_id) && !names.has(name.toLowerCase())) names.set(name.toLowerCase(), name);
    // The no-break space keeps the bullet on the same line as the start of the name.
    const lines = [...names.values()].map((name) => `•\u00a0${name}`);
    return firstLines(lines, [texts.moreSymptom, texts.moreSymptoms]);
  }

  hasRecurrence(): boolean {
    return isRecurring(this.item.recurrence);
  }

  /**
   * Falls back to the present moment if there is no first time, so callers always get a date.
   */
  getStartDate(): Date {
    return parseDate(asEntered(this.item).scheduledTimes?.[0]) ?? new Date();
  }

  getRecurrenceText(): string {
    return this.hasRecurrence() ? getScheduledDatesText(this.item) : texts.notAvailable;
  }

  getScheduledDatesText(): string {
    return datesInLines(this.item.scheduledTimes ?? []);
  }

  /**
   * An empty list counts as no dates, just like a missing one.
   */
  getDatesButtonText(): string {
    return this.item.scheduledTimes?.length ? texts.change : texts.setDates;
  }

  setDates(): void {
    this.module.onChildEntitySpecial(this.item);
  }

  get canWrite(): boolean {
    return this.canChangeItem && !this.isReadOnly;
  }

  openMenu(press?: Event): void {
    this.module.openTreatmentMenu(press);
  }

  /**
   * Empty if the record is read-only or the whole treatment has ended. Otherwise an ended item can
   * be started again, and an active one can be ended or edited.
   */
  get menu(): SheetAction[] {
    const { module } = this;
    if (this.isReadOnly || !this.isParentActive) return [];
    const remove = {
      text: texts.delete,
      id: 'deleteTreatment',
      cssClass: 'alert-text',
      // `void` drops the promise: the menu doesn't wait for the deletion to finish.
      callback: () => void module.deleteClientChildEntity(),
    };
    if (!this.isActive)
      return [{ text: texts.startedTakingAgain, callback: () => void module.recreateTreatment() }, remove];
    return [
      { text: texts.noLongerTakingIt, callback: () => void module.markClientChildEntityAsComplete() },
      { text: texts.edit, callback: () => module.editTreatment() },
      ...(module.canDelete ? [remove] : []),
    ];
  }

  /**
   * Excludes `hasMedicineInfo`: two or more matches lead to the list, exactly one opens its
   * leaflet, and with none both are false.
   */
  hasMedicineInfos(): boolean {
    return this.medicineInfos.length > 1;
  }

  hasMedicineInfo(): boolean {
    return this.medicineInfos.length === 1;
  }

  getMedicineInfoText(): string {
    return format(texts.treatmentInfoMatch, this.medicineInfos.length);
  }

  onNavigateToMedicines(): void {
    this.module.treatmentInfo.showList(this.medicineInfos, this.name, this.canWrite);
  }

  /**
   * Call this only if `hasMedicineInfo()` is true, as an empty list has no first entry to show.
   * The leaflet opens without the choice to rename the item, which only the list can offer.
   */
  onNavigateToMedicine(): void {
    this.module.treatmentInfo.showInfo(this.medicineInfos[0]!);
  }

  /**
   * Empties the list first, so that leaflets of the old name don't stay under the new one. If the
   * name changes from "Ramipril" to "Zinc" during the request, the late reply for "Ramipril" is
   * dropped, since the search for "Zinc" fills the list.
   */
  async #findLeaflets(): Promise<void> {
    const { name } = this;
    this.medicineInfos = [];
    const found = await this.module.treatmentInfo.getMatchingTreatments(name);
    if (name === this.name) this.medicineInfos = found;
  }
}
