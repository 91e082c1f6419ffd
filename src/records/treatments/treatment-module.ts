import type { SectionModule } from '../../shell/navigation/module-service';
import type { Services } from '../../shell/services';
import { conditionView } from '../conditions/views';
import { EntityModule } from '../core/entity-module';
import { nameRefusal } from '../core/shown-children';
import type { Condition } from '../model/condition';
import type { Treatment, TreatmentItem } from '../model/treatment';
import { TreatmentCreatorService } from './creator/treatment-creator-service';
import { TreatmentItemViewModel } from './item/treatment-item-view-model';
import { MedicineInfoService } from './medicines/medicine-info-service';
import { MedicineInteractionService } from './medicines/medicine-interaction-service';
import { getScheduledDatesText } from './schedule-text';
import { TreatmentItemViews } from './views';

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    treatment: TreatmentModule;
  }
}

/** Fields of an item that the patient can change in a form. */
export type TreatmentChanges = Partial<
  Pick<TreatmentItem, 'dateCreated' | 'name' | 'pastTimes' | 'recurrence' | 'scheduledTimes' | 'symptoms' | 'type'>
>;

/** Item with the id of its treatment. If the id is missing, the item belongs to the treatment of the condition that is
 *  shown. */
export type FoundItem = TreatmentItem & { treatmentId?: string };

/** Treatments have no tab of their own. This is a `SectionModule` only so that `getModuleByName` finds it. */
export class TreatmentModule extends EntityModule<Treatment, TreatmentItem> implements SectionModule {
  readonly features = ['records'];
  readonly entityName = 'treatment';
  readonly childEntityName = 'treatmentItem';
  readonly childEntityFriendlyName = 'treatment';
  readonly creatorService: TreatmentCreatorService;
  readonly treatmentInfo: MedicineInfoService;
  readonly treatmentInteraction: MedicineInteractionService;

  constructor(services: Services) {
    super(services);
    this.creatorService = new TreatmentCreatorService(services, this);
    this.treatmentInfo = new MedicineInfoService(services, this);
    this.treatmentInteraction = new MedicineInteractionService(services);
  }

  protected get active(): Services['treatmentRecords']['active'] {
    return this.services.treatmentRecords.active;
  }

  protected get children(): Services['treatmentRecords']['items'] {
    return this.services.treatmentRecords.items;
  }

  get oldEntities(): readonly Treatment[] {
    return this.services.treatmentRecords.past.items;
  }

  childrenOf({ items }: Treatment): readonly TreatmentItem[] {
    return items;
  }

  protected find(id: string): Treatment | undefined {
    return this.services.treatmentRecords.find(id);
  }

  get #condition(): Condition | undefined {
    return this.services.moduleService.getModuleByName('condition')?.currentEntity;
  }

  /** Returns the treatment of the condition that is shown. */
  override get currentEntity(): Treatment | undefined {
    const condition = this.#condition;
    return condition && this.services.treatmentRecords.of(condition);
  }

  /** Reads the treatments of all active conditions, or of past ones. */
  prepareTreatmentDataSource(isActive: boolean): Promise<readonly Treatment[]> {
    const { active, past } = this.services.treatmentRecords;
    return (isActive ? active : past).refresh();
  }

  addTreatmentItem(): void {
    const { currentEntity } = this;
    if (currentEntity) this.creatorService.start(currentEntity.items, this.#condition?.symptoms ?? []);
  }

  editTreatment(): void {
    const { currentChildEntity: item, currentEntity } = this;
    if (item && currentEntity)
      this.creatorService.editTreatment(item, this.#condition?.symptoms ?? [], currentEntity.items);
  }

  /** Opens the view of an item. */
  prepareChildEntity(item: TreatmentItem): void {
    const { currentEntity, services } = this;
    if (!currentEntity) return;
    this.currentChildEntity = item;
    const screen = new TreatmentItemViewModel(services, this, currentEntity, item);
    services.viewService.navigateToView(TreatmentItemViews.edit, screen);
  }

  showHideCompleted(): void {
    this.services.viewService.getViewModel(conditionView)?.treatments.showHideCompleted();
  }

  openTreatmentMenu(press?: Event): void {
    if (this.currentChildEntity)
      this.openEntityMenu(this.currentChildEntity, 'Treatment', press?.currentTarget as Element);
  }

  /** Opens the form for the dates of an item. */
  onChildEntitySpecial(item: FoundItem): void {
    this.creatorService.setDates(item);
  }

  /** Adds an ended item again, with a start date that the patient chooses. */
  async recreateTreatment(): Promise<void> {
    await this.markChildEntityAsReoccurring(undefined, (added) => {
      const { viewService } = this.services;
      if (viewService.getCurrentViewId() === TreatmentItemViews.edit.viewId) this.prepareChildEntity(added);
    });
  }

  /** Adds an ended item again. The new item has no planned doses, because the old schedule may be wrong now. */
  async recreateChildEntity(
    { name, type }: TreatmentItem,
    date: Date,
    done?: (item: TreatmentItem) => void,
  ): Promise<void> {
    await this.createChildEntity({ name, isActive: true, type, dateCreated: date.toISOString() }, done);
  }

  /** Saves changes of an item, and closes the view in which the patient has entered them. */
  async updateTreatment(changes: TreatmentChanges, item?: FoundItem): Promise<void> {
    if (this.services.dialogs.checkForOffline()) return;
    this.cancelDetails();
    if (Object.keys(changes).length) await this.saves(this.changeItem(changes, item));
  }

  /** Reads an item again from the service. */
  readItem(item: FoundItem): Promise<TreatmentItem> {
    return this.children.read(this.#treatmentIdOf(item), item._id);
  }

  #treatmentIdOf({ treatmentId }: FoundItem): string {
    return treatmentId ?? this.currentEntity?._id ?? '';
  }

  /** Renames the current item to the name of a medicine. Called when the patient has opened the leaflet of the
   *  medicine, and pressed the button there that takes over its name. */
  async selectTreatmentName(name: string): Promise<void> {
    const { dialogs, navigation } = this.services;
    const { currentChildEntity: item, currentEntity } = this;
    if (!item || !currentEntity || dialogs.checkForOffline()) return;
    const others = currentEntity.items.filter(({ _id }) => _id !== item._id);
    const problem = nameRefusal(others, name, 'treatment');
    if (problem) {
      void dialogs.showMessage(problem);
      return;
    }
    navigation.goBack(2);
    if (name !== item.name) await this.saves(this.changeItem({ name }));
  }

  /** Changes an item (optimistic update with rollback). `stored`: the item, if it was just read from the service. */
  async changeItem(
    changes: TreatmentChanges,
    item: FoundItem | undefined = this.currentChildEntity,
    stored?: TreatmentItem,
  ): Promise<void> {
    if (!item) return;
    const shown = { ...changes, dateUpdated: this.services.serviceClock.now().toISOString() };
    // To plan reminders, the service needs the name and the whole schedule. Those of `item` may be outdated.
    const withSchedule = async () => {
      const { _id, isActive, name, recurrence, scheduledTimes } = {
        ...(stored ?? (await this.readItem(item))),
        ...changes,
      };
      return { ...changes, _id, name, isActive, scheduledTimes, recurrence };
    };
    const sent = hasReminders(changes) ? withSchedule : changes;
    await this.children.change(this.#treatmentIdOf(item), item._id, shown, sent);
  }

  /** Closes the form for a new item and the search for its name, and shows the condition again. */
  cancelCreate(): void {
    this.services.navigation.goBack(2);
  }

  cancelDetails(): void {
    this.services.navigation.goBack(1);
  }

  getScheduledDatesText(item: TreatmentItem, prefix?: string): string {
    return getScheduledDatesText(item, prefix);
  }

  /** Shows the interactions between all medicines for the condition that is shown. */
  async checkMedicineInteractions(): Promise<void> {
    const { dialogs, navigation, treatmentRecords } = this.services;
    const condition = this.#condition;
    if (!condition) return;
    try {
      const reading = treatmentRecords.read(condition);
      await navigation.guardSlowPromise(reading);
      await this.treatmentInteraction.check((await reading)?.items ?? []);
    } catch (error) {
      void dialogs.showMessage(error);
    }
  }
}

const hasReminders = (changes: TreatmentChanges): boolean =>
  'name' in changes || 'recurrence' in changes || 'scheduledTimes' in changes;
