import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { plainCopy } from '../../../toolkit';
import type { NameSearchViewModel } from '../../conditions/creator/name-search-view-model';
import type { Symptom } from '../../model/condition';
import type { TreatmentItem } from '../../model/treatment';
import { readTakenLate } from '../read-item';
import type { FoundItem, TreatmentModule } from '../treatment-module';
import { TreatmentCreatorViews as views } from '../views';
import type { DateSteps, TreatmentDatesViewModel } from './treatment-dates-view-model';
import { TreatmentDetailsViewModel } from './treatment-details-view-model';
import { TreatmentRepeatViewModel } from './treatment-repeat-view-model';
import { TreatmentSetDatesViewModel } from './treatment-set-dates-view-model';

type OnName = (chosen: { name: string }) => void;

/** Opens the forms in which an item is added to a condition, or changed. */
export class TreatmentCreatorService {
  constructor(
    private readonly services: Services,
    private readonly module: TreatmentModule,
  ) {}

  /** Opens a search for the name of a new item, and then its form. */
  start(items: readonly TreatmentItem[], symptoms: readonly Symptom[]): void {
    const { navigation, viewService } = this.services;
    const treatmentId = this.module.currentEntity?._id;
    let form: TreatmentDetailsViewModel | undefined;
    const steps = {
      selectName: () => navigation.goBack(1),
      create: (details: TreatmentDatesViewModel) => this.#create(details, treatmentId),
      setRepeat: this.#setRepeat,
    };
    const search = this.#askName(items, texts.addJust, ({ name }) => {
      form ??= new TreatmentDetailsViewModel(this.services, { name }, symptoms, steps, 2);
      form.name = name;
      viewService.navigateToView(views.setTreatment, form);
    });
    // If the patient goes back to choose another name, the form stays filled in, but its entries are lost if the search
    // is left as well.
    search.hasUnsavedChanges = () => Boolean(form?.hasUnsavedChanges());
  }

  editTreatment(item: TreatmentItem, symptoms: readonly Symptom[], items: readonly TreatmentItem[]): void {
    const { navigation, viewService } = this.services;
    const others = items.filter(({ _id }) => _id !== item._id);
    const form: TreatmentDetailsViewModel = new TreatmentDetailsViewModel(this.services, item, symptoms, {
      ...this.#stepsOf(item),
      selectName: () =>
        this.#askName(others, texts.changeJust, ({ name }) => {
          form.name = name;
          navigation.goBack(1);
        }),
    });
    viewService.navigateToView(views.editTreatment, form);
  }

  setDates(item: FoundItem): void {
    const form = new TreatmentSetDatesViewModel(this.services, item, this.#stepsOf(item));
    this.services.viewService.navigateToView(views.setDates, form);
  }

  #askName(items: readonly TreatmentItem[], topButtonText: string, onName: OnName): NameSearchViewModel {
    const { creatorService } = this.services.moduleService.getModuleByName('condition')!;
    return creatorService.getTreatmentName(onName, items, topButtonText);
  }

  async #create(form: TreatmentDatesViewModel, treatmentId?: string): Promise<unknown> {
    const item = { ...plainCopy(form.values), isActive: true };
    const added = await this.module.createChildEntity(item, undefined, treatmentId, form);
    return added && (() => this.services.viewService.leave(form, 2));
  }

  #stepsOf(shown: FoundItem): DateSteps {
    const { module } = this;
    // Keeps this `server`, because `this.services.server` changes when the user switches to another family member.
    const { server, treatmentRecords } = this.services;
    const treatment = treatmentRecords.find(shown.treatmentId) ?? module.currentEntity;
    const item = { ...shown, treatmentId: treatment?._id };
    return {
      setRepeat: this.#setRepeat,
      read: async () => {
        // Sends the answers about doses that the service doesn't have yet. Otherwise a dose that was taken a moment ago
        // would still be open in the item.
        await this.services.reminderService.sendUnsent(item._id);
        return module.readItem(item);
      },
      readTakenLate: (stored) => readTakenLate(server, treatment!.conditionId, stored),
      change: (changes, stored) => module.changeItem(changes, item, stored),
    };
  }

  readonly #setRepeat = (form: TreatmentDatesViewModel): void => {
    this.services.viewService.navigateToView(views.setRepeat, new TreatmentRepeatViewModel(form));
  };
}
