import type { DoctorRecord, Share, ShareChange } from '../../doctors';
import type { DesktopUploadOptions, ImageRecord } from '../../documents';
import type { SectionModule } from '../../shell/navigation/module-service';
import type { BackStep } from '../../shell/navigation/section-history';
import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import { BACK } from '../../toolkit';
import type { ItemsOptions } from '../edit/items/items-multiselect-view-model';
import { addAllergyView, itemsMultiselectView, profileEditView } from '../edit/views';
import type { FamilyService } from '../family/family-service';
import { FamilyViews } from '../family/views';
import { profileHomeView } from '../home/view';
import { prescriptionsView } from '../prescriptions/view';
import type { ProfileBindingService } from '../profile-binding-service';
import type { AccountSettingsService } from '../settings/account-settings-service';
import type { WeightHeightService } from '../weight-height/weight-height-service';
import { ProfileWays } from './profile-ways';

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    profile: ProfileModule;
  }
}

/** Module of the section "profile". It is loaded at the application's start. To keep the start fast, it loads most of
 *  its code only when a screen opens. */
export class ProfileModule extends ProfileWays implements SectionModule {
  readonly features = ['profile'];
  /** name of the module that is responsible for the open views, such as "vitals" */
  innerModule: string | null = null;

  constructor(
    services: Services,
    private readonly userSettings: AccountSettingsService,
  ) {
    super(services);
    services.viewService.registerViews([
      profileHomeView,
      profileEditView,
      addAllergyView,
      itemsMultiselectView,
      prescriptionsView,
      ...Object.values(FamilyViews),
    ]);
  }

  /** The following getters give other features access to services of the profile. */
  get familyService(): FamilyService {
    return this.services.familyService;
  }

  get profileBindingService(): ProfileBindingService {
    return this.services.profileBindingService;
  }

  get weightHeightService(): WeightHeightService {
    return this.services.weightHeightService;
  }

  get imageBindingService(): Services['imageBindingService'] {
    return this.services.imageBindingService;
  }

  get doctorsBindingService(): Services['doctorsBindingService'] {
    return this.services.doctorsBindingService;
  }

  get prescriptionsViewModel(): Services['prescriptionsViewModel'] {
    return this.services.prescriptionsViewModel;
  }

  get subscriptionViewModel(): Services['subscriptionViewModel'] {
    return this.services.subscriptionViewModel;
  }

  /** record of the person shown, as far as it is known */
  get profile(): Services['profileService']['current'] {
    return this.services.profileService.current;
  }

  /** View model of the subscriptions that are paid by card. */
  getSubscriptionViewModel(): Services['subscriptionViewModel'] {
    return this.subscriptionViewModel;
  }

  openMfaSettings(): void {
    this.userSettings.openMfaSettings();
  }

  closeChildView(): void {
    this.services.navigation.navigate(BACK);
  }

  onOpenNotificationSettings(): void {
    this.userSettings.openNotificationSettings();
  }

  onOpenTwoFactorAuthSettings(): void {
    this.userSettings.openTwoFactorAuthSettings();
  }

  /** Opens a document from a conversation or another screen. The user can view the document there, but not change
   *  it. */
  async openImage(record: ImageRecord): Promise<void> {
    await this.services.featureParts.ready('documents');
    this.imageBindingService.navigateToImage(record, { imageDialogMode: true });
  }

  async navigateToDesktopUpload(options?: DesktopUploadOptions): Promise<void> {
    await this.services.featureParts.ready('documents');
    this.imageBindingService.navigateToDesktopUpload(options);
  }

  /** Opens a screen on which the user selects entries of a code list. Only care protocols and scripts of clinics call
   *  this. */
  async editMultiselectItems(options: ItemsOptions): Promise<void> {
    const { ItemsMultiselectViewModel } = await import('../edit/items/items-multiselect-view-model');
    this.services.viewService.navigateToView(
      itemsMultiselectView,
      new ItemsMultiselectViewModel(this.services, options),
    );
  }

  /** Opens the prescriptions. Only scripts of clinics with electronic prescriptions call this. */
  async onPrescriptionsTapped(): Promise<void> {
    const { featureParts, viewService } = this.services;
    await featureParts.ready('profile');
    viewService.navigateToView(prescriptionsView, this.prescriptionsViewModel);
    viewService.showLoading(prescriptionsView, this.prescriptionsViewModel.load(), 'list');
  }

  prepareDefaultView(done: () => void): void {
    const { profileBindingService, viewService } = this.services;
    const { homeViewModel } = profileBindingService;
    viewService.navigateToView(profileHomeView, homeViewModel);
    done();
    void homeViewModel.load();
    this.openMfaSettings();
  }

  refresh(): void {
    const { moduleService, sectionService } = this.services;
    // After a switch to another person, the section has no open child view. It then starts with the profile's first
    // view, which belongs to no inner module.
    if (!sectionService.getSectionChildView('profile')) this.innerModule = null;
    if (this.innerModule) moduleService.setCurrentModule(this.innerModule);
    void this.services.profileBindingService.homeViewModel.refreshFamilyMembersIndication();
  }

  onNavigateBack(step: BackStep): void {
    const { moduleService, reportingService } = this.services;
    if (moduleService.getModuleByName('reports')?.isReportView(step.oldView)) reportingService.onNavigateBack(step);
  }

  async processPendingMessage(payload: PushPayload): Promise<void> {
    const { featureParts } = this.services;
    await featureParts.ready('doctors');
    if (payload.type === 'doctorStatusChange') await this.services.doctorsBindingService.processPendingMessage(payload);
    if (payload.type !== 'protocolNotification') return;
    await featureParts.ready('protocols');
    await this.services.protocolService.refreshNotifications();
  }

  /** Shows a notification about a doctor. */
  showNotification(notice: { initials: string; displayName: string; alertText: string }): void {
    this.services.popupService.show('#doctor-notification-popup', notice);
  }

  refreshDoctors(): Promise<void> {
    return this.services.doctorsBindingService.refreshDoctors();
  }

  showDoctor(doctor: DoctorRecord): void {
    this.services.doctorsBindingService.showDoctor(doctor);
  }

  showShareData(share: Share, onChange?: (change: ShareChange) => void): void {
    this.services.doctorsBindingService.showShareData(share, onChange);
  }

  showOurDoctor(doctor: DoctorRecord): void {
    this.services.doctorsBindingService.showOurDoctor(doctor);
  }

  showFoundVerifiedDoctor(doctor: DoctorRecord): void {
    this.services.doctorsBindingService.showFoundVerifiedDoctor(doctor);
  }
}
