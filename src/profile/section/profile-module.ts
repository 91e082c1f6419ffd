import type { DoctorRecord, Share, ShareChange } from '../../doctors';
import type { SectionModule } from '../../shell/navigation/module-service';
import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import type { FamilyService } from '../family/family-service';
import { FamilyViews } from '../family/views';
import { profileHomeView } from '../home/view';
import type { AccountSettingsService } from '../settings/account-settings-service';

declare module '../../shell/navigation/module-registry' {
  interface SectionModules {
    profile: ProfileModule;
  }
}

/** The section "profile". It is there from the start, so it only knows the ways to its screens. */
export class ProfileModule implements SectionModule {
  readonly features = ['profile'];

  constructor(
    private readonly services: Services,
    private readonly userSettings: AccountSettingsService,
  ) {
    services.viewService.registerViews([profileHomeView, ...Object.values(FamilyViews)]);
  }

  /** Other features reach the family by the section. */
  get familyService(): FamilyService {
    return this.services.familyService;
  }

  prepareDefaultView(done: () => void): void {
    const { profileBindingService, viewService } = this.services;
    const { homeViewModel } = profileBindingService;
    viewService.navigateToView(profileHomeView, homeViewModel);
    done();
    void homeViewModel.load();
    this.userSettings.openMfaSettings();
  }

  refresh(): void {
    void this.services.profileBindingService.homeViewModel.refreshFamilyMembersIndication();
  }

  async processPendingMessage(payload: PushPayload): Promise<void> {
    const { featureParts } = this.services;
    await featureParts.ready('doctors');
    if (payload.type === 'doctorStatusChange') await this.services.doctorsBindingService.processPendingMessage(payload);
  }

  /** News of a doctor. */
  showNotification(notice: { initials: string; displayName: string; alertText: string }): void {
    this.services.popupService.show('#doctor-notification-popup', notice);
  }

  refreshDoctors(): Promise<void> {
    return this.services.doctorsBindingService.refreshDoctors();
  }

  showDoctor(doctor: DoctorRecord): void {
    this.services.doctorsBindingService.showDoctor(doctor);
  }

  /** What the service's own doctors may see of the patient. */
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
