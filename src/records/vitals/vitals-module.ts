import { untilIdle } from '../../shell/helpers/later';
import type { SectionModule } from '../../shell/navigation/module-service';
import type { BackStep } from '../../shell/navigation/section-history';
import type { Services } from '../../shell/services';
import { loadDrawing } from '../../widgets/charts/load-drawing';
import type { VitalDetailsViewModel } from './details/vital-details-view-model';
import type { VitalName } from './model/vital';
import type { Period } from './rules/period';
import { addVitalViews, sharedVitalsView, vitalDetailsView, vitalsView } from './views';

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    vitals: VitalsModule;
  }
}

const lists = [vitalsView, sharedVitalsView].map(({ elementId }) => elementId);
const others = [vitalDetailsView, ...Object.values(addVitalViews)].map(({ elementId }) => elementId);

const tapHandlers = {
  bodyTemperature: 'onBodyTemperatureTapped',
  pulseRate: 'onPulseRateTapped',
  bloodPressure: 'onBloodPressureTapped',
  bloodGlucose: 'onBloodGlucoseTapped',
  respiratoryRate: 'onRespiratoryRateTapped',
  weight: 'onWeightTapped',
  height: 'onHeightTapped',
  bodyMassIndex: 'onBodyMassIndexTapped',
} as const;

/** Loaded when the application starts, so it imports the code of the views only when they open. */
export class VitalsModule implements SectionModule {
  readonly features = ['vitals'];
  /** period that the chart of each vital sign showed last */
  readonly periods: Partial<Record<VitalName, Period>> = {};

  constructor(private readonly services: Services) {}

  /** View model of the open view, if that view shows a single vital sign. Buttons in a clinic's HTML then call the
   *  functions of this view model. While the list is open, the value is undefined, and the buttons call the functions
   *  of this module, such as `onWeightTapped`. */
  get currentViewModel(): object | undefined {
    const { viewService } = this.services;
    return others.includes(viewService.getCurrentViewElementId()) ? viewService.getCurrentViewModel() : undefined;
  }

  openList(): void {
    const { featureParts, user, viewService } = this.services;
    this.#takeCharge();
    viewService.navigateToView(user.isShare ? sharedVitalsView : vitalsView, async () => {
      const [{ VitalsViewModel }] = await Promise.all([
        import('./list/vitals-view-model'),
        featureParts.ready('vitals'),
      ]);
      void this.#fetchCharts();
      return VitalsViewModel.load(this.services);
    });
  }

  /** Calls the handler for a press on a row. A clinic's scripts can replace these handlers. */
  openRow(name: VitalName | 'height'): void {
    void this[tapHandlers[name]]();
  }

  openDetails(name: VitalName): void {
    const { featureParts, viewService } = this.services;
    this.#takeCharge();
    viewService.navigateToView(vitalDetailsView, async () => {
      const [{ VitalDetailsViewModel }] = await Promise.all([
        import('./details/vital-details-view-model'),
        featureParts.ready('vitals'),
      ]);
      return VitalDetailsViewModel.load(this.services, name, this.periods);
    });
  }

  navigateToVitalDetailsView(viewModel: VitalDetailsViewModel): void {
    this.#takeCharge();
    this.services.viewService.navigateToView(vitalDetailsView, viewModel);
  }

  onBodyTemperatureTapped(): void {
    this.openDetails('bodyTemperature');
  }

  onPulseRateTapped(): void {
    this.openDetails('pulseRate');
  }

  onBloodPressureTapped(): void {
    this.openDetails('bloodPressure');
  }

  onBloodGlucoseTapped(): void {
    this.openDetails('bloodGlucose');
  }

  onRespiratoryRateTapped(): void {
    this.openDetails('respiratoryRate');
  }

  onWeightTapped(): void {
    this.openDetails('weight');
  }

  onBodyMassIndexTapped(): void {
    this.openDetails('bodyMassIndex');
  }

  onHeightTapped(event?: Event): Promise<void> {
    return this.onGoToEditProfile(event, { focusElementId: 'profile-edit-height' });
  }

  /** Opens the form for the profile of the person shown. By default, the cursor is in the field that is missing for the
   *  body mass index. */
  async onGoToEditProfile(event?: Event, { focusElementId }: { focusElementId?: string } = {}): Promise<void> {
    event?.preventDefault();
    const { navigation, profileService } = this.services;
    const profile = await profileService.profile();
    const focus = focusElementId ?? (profile?.weight ? 'profile-edit-height' : 'profile-edit-weight');
    await navigation.goBackToFirstAndWait(50);
    const { familyService, profileBindingService } = this.services;
    if (!profile?.parentId) return profileBindingService.onEditProfile({ focusElementId: focus });
    // Adds the data from the list of family members, because only this list contains the relationship to the patient.
    const member = profile.familyMembers?.find(({ _id }) => String(_id) === profile.userId);
    familyService.showAddEditFamilyMember({ ...member, ...profile }, undefined, focus);
  }

  /** Updates the vital signs on all screens. In spite of its name, the called function updates the whole profile. */
  refresh(): void {
    void this.services.profileBindingService.homeViewModel.refreshFamilyMembersIndication();
  }

  onNavigateBack({ newView }: BackStep): void {
    if (![...lists, ...others].includes(newView)) this.#returnCharge();
  }

  /** Prefetches the code of the charts, because most users open one next. If that fails, the code is loaded when a
   *  chart opens. */
  async #fetchCharts(): Promise<void> {
    await untilIdle();
    await Promise.allSettled([
      import('./details/vital-details-view-model'),
      import('./details/VitalDetailsScreen.vue'),
      loadDrawing(),
    ]);
  }

  #takeCharge(): void {
    const { moduleService } = this.services;
    moduleService.getModuleByName('profile')!.innerModule = 'vitals';
    moduleService.setCurrentModule('vitals', this);
  }

  #returnCharge(): void {
    const { moduleService } = this.services;
    moduleService.getModuleByName('profile')!.innerModule = null;
    moduleService.setCurrentModule('profile');
  }
}
