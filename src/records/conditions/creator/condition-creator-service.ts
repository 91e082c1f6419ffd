import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { nameRefusal } from '../../core/shown-children';
import type { Condition, Symptom } from '../../model/condition';
import type { Severity } from '../../model/severity';
import type { ConditionModule } from '../condition-module';
import type { NewCondition } from '../condition-records';
import { ConditionDetailsViewModel } from './condition-details-view-model';
import { NameListViewModel } from './name-list-view-model';
import { NameSearchViewModel } from './name-search-view-model';
import { ConditionCreatorViews as views } from './views';

type OnName = (chosen: { name: string }) => void;
type Named = { name: string; isActive: boolean };

/** Everything that the patient has entered in the steps of the form for a new condition. It is kept if the patient goes
 *  back to choose another name. */
interface Run {
  /** conditions that existed when the patient began to enter this one */
  seen: readonly Condition[];
  details?: ConditionDetailsViewModel;
  symptoms: NameListViewModel;
  treatments: NameListViewModel;
}

/** Opens the forms for a new condition or a new symptom, and the searches for names of conditions, symptoms and
 *  treatments. */
export class ConditionCreatorService {
  #open?: ConditionDetailsViewModel;

  constructor(
    private readonly services: Services,
    private readonly module: ConditionModule,
  ) {}

  /** Prepares the form for a new condition. Called when its first step, the search for a name, is open already. */
  start(): void {
    const run: Run = {
      seen: [...this.module.entities],
      symptoms: new NameListViewModel('symptom'),
      treatments: new NameListViewModel('treatment'),
    };
    this.#follow(run);
    const search = new NameSearchViewModel(this.services, 'condition', texts.addJust);
    search.hasUnsavedChanges = () =>
      Boolean(run.details?.isFilled || run.symptoms.items.length || run.treatments.items.length);
    search.bind('add', ({ name }) => this.#showDetails(run, name));
    this.services.viewService.bindView(views.add, search);
  }

  startSymptom({ _id, symptoms }: Condition): void {
    let details: ConditionDetailsViewModel | undefined;
    const search = this.#askSymptom(symptoms, texts.addJust, ({ name }) => {
      details ??= this.#details('symptom', name);
      details.name = name;
      details.unbind('doneDetails');
      details.bind('doneDetails', () => this.#createSymptom(_id, details!));
      this.services.viewService.navigateToView(views.setSymptom, details);
    });
    search.hasUnsavedChanges = () => Boolean(details?.isFilled);
  }

  /** Prepares the view in which the patient searches for another name of a condition. The caller opens this view. */
  getConditionName(onName: OnName): void {
    const search = new NameSearchViewModel(this.services, 'condition', texts.changeJust);
    search.bind('add', onName);
    this.services.viewService.bindView(views.add, search);
  }

  getSymptomName(onName: OnName, symptoms: readonly Symptom[]): void {
    this.#askSymptom(symptoms, texts.changeJust, onName);
  }

  getTreatmentName(onName: OnName, items: readonly Named[], topButtonText = texts.changeJust): NameSearchViewModel {
    const search = new NameSearchViewModel(this.services, 'treatmentItem', topButtonText);
    search.bind('add', (chosen) => this.#check(chosen, items, 'treatment', onName));
    this.services.viewService.navigateToView(views.addTreatment, search);
    return search;
  }

  /** sets the severity of the condition or symptom that is being entered */
  changeSeverity(severity: Severity): void {
    if (this.#open) this.#open.severity = severity;
  }

  #follow(run: Run): void {
    const { navigation, viewService } = this.services;
    const { symptoms, treatments } = run;
    const add = (list: NameListViewModel) => (chosen: { name: string }) => {
      navigation.goBack(1);
      list.items.push({ name: chosen.name, isActive: true });
    };
    symptoms.bind('add', () => this.#askSymptom(symptoms.items, texts.addJust, add(symptoms)));
    treatments.bind('add', () => this.getTreatmentName(add(treatments), treatments.items, texts.addJust));
    symptoms.bind('done', () => void viewService.navigateToView(views.setTreatments, treatments));
    treatments.bind('done', () => void this.#create(run));
  }

  #showDetails(run: Run, name: string): void {
    const { viewService } = this.services;
    if (!run.details) {
      run.details = this.#details('condition', name);
      run.details.bind('doneDetails', () => void viewService.navigateToView(views.setSymptoms, run.symptoms));
    }
    run.details.name = name;
    viewService.navigateToView(views.details, run.details);
  }

  #details(kind: 'condition' | 'symptom', name: string): ConditionDetailsViewModel {
    const { navigation, viewService } = this.services;
    const details = new ConditionDetailsViewModel(kind, name);
    const leave = () => navigation.goBack(2);
    details.bind('cancel', () => {
      // If something was entered, `holdLeaving` asks the patient before it calls `leave`.
      if (!viewService.holdLeaving(kind === 'condition' ? views.add : views.addSymptom, leave)) leave();
    });
    details.bind('selectName', () => navigation.goBack(1));
    this.#open = details;
    return details;
  }

  async #create({ details, seen, symptoms, treatments }: Run): Promise<void> {
    const { viewService } = this.services;
    if (!details || treatments.loading) return;
    const condition: NewCondition = {
      name: details.name.trim(),
      severity: details.severity,
      startDate: details.getStartDate(),
      symptoms: [...symptoms.items],
      treatments: [...treatments.items],
    };
    treatments.loading = true;
    const created = await this.module.createEntity(condition, seen);
    treatments.loading = false;
    if (!created) return;
    // `createCondition` opens the view of the new condition. If the patient has opened something else in the meantime,
    // that view would interrupt them. Then only the four views of the form are closed, and the patient stays where they
    // are.
    if (viewService.getCurrentViewModel() === treatments) await this.module.createCondition(created);
    else viewService.leave(treatments, 4);
  }

  async #createSymptom(conditionId: string, details: ConditionDetailsViewModel): Promise<void> {
    if (details.loading) return;
    const { name, severity } = details;
    details.loading = true;
    const symptom = { name: name.trim(), isActive: true, severity, dateCreated: details.getStartDate() };
    const added = await this.module.createChildEntity(symptom, undefined, conditionId, details);
    details.loading = false;
    if (added) this.services.viewService.leave(details, 2);
  }

  #askSymptom(symptoms: readonly Named[], topButtonText: string, onName: OnName): NameSearchViewModel {
    const search = new NameSearchViewModel(this.services, 'symptom', topButtonText);
    search.bind('add', (chosen) => this.#check(chosen, symptoms, 'symptom', onName));
    this.services.viewService.navigateToView(views.addSymptom, search);
    return search;
  }

  #check(chosen: { name: string }, items: readonly Named[], kind: 'symptom' | 'treatment', onName: OnName): void {
    const problem = nameRefusal(items, chosen.name, kind);
    if (problem) void this.services.dialogs.showMessage(problem);
    else onName(chosen);
  }
}
