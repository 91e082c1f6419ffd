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

/** The class of each sign, for scripts that change one alone. Ours are made by these names, too. */
function publishClasses({ publicNames, user }: Services): Record<string, object> {
  const details = ofEach('DetailsViewModel', () => class extends VitalDetailsViewModel {});
  const additions = ofEach('AddViewModel', () => class extends AddVitalViewModel {});
  publicNames.addTo('vitals', {
    detailsBaseViewModel: VitalDetailsViewModel,
    addBaseViewModel: AddVitalViewModel,
    ...details,
    ...additions,
  });
  const published = () => (user as unknown as { vitals: typeof details & typeof additions }).vitals;
  VitalDetailsViewModel.classOf = (name) => published()[`${name}DetailsViewModel`]!;
  AddVitalViewModel.classOf = (name) => published()[`${name}AddViewModel`]!;
  // A screen's own is made when it opens: what a script puts here counts for the next one.
  return ofEach('DetailsViewModel', (name) => details[`${name}DetailsViewModel`]!.prototype);
}

type Unit = AddVitalViewModel['unit'];
type UnitForm = Pick<AddVitalViewModel, 'selectUnit'>;

function toImperial(this: UnitForm): Promise<void> {
  return this.selectUnit(0);
}
function toMetric(this: UnitForm): Promise<void> {
  return this.selectUnit(1);
}
function changeUnit(this: UnitForm, _press: unknown, unit: Unit): Promise<void> {
  return this.selectUnit(unit);
}

/** Each sign calls its units by their names. */
const unitNames = {
  ...{ selectLb: toImperial, selectFahrenheit: toImperial, selectMgDl: toImperial },
  ...{ selectKg: toMetric, selectCelsius: toMetric, selectMmL: toMetric },
  ...{ changeWeightUnit: changeUnit, changeTemperatureUnit: changeUnit, changeGlucoseUnit: changeUnit },
  selectMetric(this: AddVitalViewModel, record: PatientProfile) {
    this.unit = unitOf(this.vital, record);
  },
};

/** What scripts of editions find of the vitals beside what the application calls itself. */
export function publishVitalNames(services: Services): void {
  const { dialogs, moduleService, navigation, viewService } = services;
  const module = moduleService.getModuleByName('vitals')!;
  const additions = Object.values(addVitalViews).map(({ elementId }) => elementId);
  const { readConfig } = VitalDetailsViewModel;
  addNames(AddVitalViewModel.prototype, unitNames);
  addNames(VitalDetailsViewModel.prototype, unitNames);
  const names = {
    viewModels: publishClasses(services),
    /** The list and the charts follow the record: reading it again is all there is to do. */
    render: () => module.refresh(),
    getParentViewModel: (viewId: string) =>
      additions.includes(viewId) ? viewService.getViewModel(vitalDetailsView) : undefined,
    loadAsyncFeaturesConfig: () => readConfig(services).catch((error) => void dialogs.showMessage(error)),
    /** The way of each of our rows, too. */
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
