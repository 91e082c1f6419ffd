import type { PatientProfile } from '../../profile';
import { addNames } from '../../shell/helpers/add-names';
import type { Services } from '../../shell/services';
import { AddVitalViewModel } from './add/add-vital-view-model';
import { VitalDetailsViewModel } from './details/vital-details-view-model';
import type { VitalName } from './model/vital';
import { unitOf, vitals } from './model/vitals';
import { addVitalViews, vitalDetailsView } from './views';

const ofEach = <Member>(suffix: string, create: (name: VitalName) => Member): Record<string, Member> =>
  Object.fromEntries((Object.keys(vitals) as VitalName[]).map((name) => [`${name}${suffix}`, create(name)]));

/** Publishes a view model class for each vital sign, so that scripts can change a single one. The application creates
 *  its own view models from these classes. */
function publishClasses({ publicNames, user }: Services): Record<string, object> {
  const details = ofEach('DetailsViewModel', () => class extends VitalDetailsViewModel {});
  const additions = ofEach('AddViewModel', () => class extends AddVitalViewModel {});
  for (const [name, imperial, metric, change] of units) {
    nameUnits(additions[`${name}AddViewModel`]!, [imperial, metric], change);
    nameUnits(details[`${name}DetailsViewModel`]!, ['selectImperial', 'selectMetric'], change);
  }
  publicNames.addTo('vitals', {
    detailsBaseViewModel: VitalDetailsViewModel,
    addBaseViewModel: AddVitalViewModel,
    ...details,
    ...additions,
  });
  const published = () => (user as unknown as { vitals: typeof details & typeof additions }).vitals;
  VitalDetailsViewModel.classOf = (name) => published()[`${name}DetailsViewModel`]!;
  AddVitalViewModel.classOf = (name) => published()[`${name}AddViewModel`]!;
  // Returns the prototypes of the details view models, so that scripts can change them. When the scripts run, no view
  // model exists yet: each is created only when its view opens.
  return ofEach('DetailsViewModel', (name) => details[`${name}DetailsViewModel`]!.prototype);
}

type Unit = AddVitalViewModel['unit'];
type Form = typeof AddVitalViewModel | typeof VitalDetailsViewModel;
type Press = (this: Record<string, Press>, press?: Event, unit?: Unit) => Promise<void>;

/** Adds the functions of the unit buttons, such as `selectCelsius`. A clinic's script can replace these functions. The
 *  application's own buttons call `selectUnit`, which calls them by their names, so the script's version then runs. */
function nameUnits({ prototype }: Form, buttons: [string, string], change: string): void {
  const { selectUnit } = prototype;
  const press = (unit: Unit): Press =>
    function (event) {
      return this[change]!(event, unit);
    };
  Object.assign(prototype, {
    [buttons[0]]: press(0),
    [buttons[1]]: press(1),
    [change](this: AddVitalViewModel, _press: unknown, unit: Unit) {
      return selectUnit.call(this, unit);
    },
    selectUnit(this: Record<string, Press>, unit: Unit) {
      return this[buttons[unit]]!();
    },
  });
}

const units: [VitalName, string, string, string][] = [
  ['bodyTemperature', 'selectFahrenheit', 'selectCelsius', 'changeTemperatureUnit'],
  ['bloodGlucose', 'selectMgDl', 'selectMmL', 'changeGlucoseUnit'],
  ['weight', 'selectLb', 'selectKg', 'changeWeightUnit'],
];

/** Gives clinics' scripts the functions for vital signs, which they can call or replace. */
export function publishVitalNames(services: Services): void {
  const { dialogs, moduleService, navigation, viewService } = services;
  const module = moduleService.getModuleByName('vitals')!;
  const additions = Object.values(addVitalViews).map(({ elementId }) => elementId);
  const { readConfig } = VitalDetailsViewModel;
  addNames(AddVitalViewModel.prototype, {
    selectMetric(this: AddVitalViewModel, record: PatientProfile) {
      this.unit = unitOf(this.vital, record);
    },
  });
  const names = {
    viewModels: publishClasses(services),
    /** Reads the record again if the service has a newer one. This also updates the list and the charts. */
    render: () => module.refresh(),
    getParentViewModel: (viewId: string) =>
      additions.includes(viewId) ? viewService.getViewModel(vitalDetailsView) : undefined,
    loadAsyncFeaturesConfig: () => readConfig(services).catch((error) => void dialogs.showMessage(error)),
    /** Opens the details of a vital sign. Scripts call this function, and so do the rows of the application's list. */
    async openDetails(name: VitalName) {
      const loading = VitalDetailsViewModel.load(services, name, module.periods);
      try {
        await navigation.guardSlowPromise(loading);
        module.navigateToVitalDetailsView(await loading);
      } catch (error) {
        void dialogs.showMessage(error);
      }
    },
  };
  Object.assign(module, names);
  VitalDetailsViewModel.readConfig = () => (module as unknown as typeof names).loadAsyncFeaturesConfig();
}
