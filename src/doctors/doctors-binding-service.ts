import { format, texts } from '../localization';
import { leaveGoneRecord } from '../shell/navigation/leave-gone-record';
import type { PushPayload } from '../shell/notifications/payloads';
import type { Services } from '../shell/services';
import { plainCopy } from '../toolkit';
import { RequestToAdd } from './adding/request-to-add';
import type { DoctorViewMode } from './details/doctor-details';
import { DoctorDetailsViewModel } from './details/doctor-details-view-model';
import { HospitalDetailsViewModel } from './hospital/hospital-details-view-model';
import type { DoctorRecord } from './model/doctor-record';
import type { Share } from './model/share';
import { goOnInMessages } from './neighbours';
import type { ShareChange } from './sharing/share-component';
import { ShareDataViewModel } from './sharing/share-data-view-model';
import {
  doctorDetailsView,
  doctorFoundVerifiedView,
  doctorPreviewView,
  hospitalDetailsView,
  shareDataView,
} from './views';

declare module '../shell/services' {
  interface Services {
    doctorsBindingService: DoctorsBindingService;
  }
}

const viewOf = (mode?: DoctorViewMode) => {
  if (mode === 'foundVerifiedDoctorMode') return doctorFoundVerifiedView;
  return mode ? doctorPreviewView : doctorDetailsView;
};

/** Opens the screens of doctors, handles their events, and keeps the open doctor's page up to date. */
export class DoctorsBindingService {
  openedDoctorView?: DoctorDetailsViewModel;
  readonly #requestToAdd: RequestToAdd;

  constructor(private readonly services: Services) {
    this.#requestToAdd = new RequestToAdd(services);
    const { appState, doctorService, reports, shareService } = services;
    appState.bind('running', () => this.refreshDoctors().catch((error) => reports.trackError(error)));
    // Updates the open doctor's page after connections were read from the server. The page shows which data the doctor
    // can see, and the server may have stored another choice than the patient's last one.
    shareService.bind('sharesRead', ({ shares }) => {
      const share = shares.find(({ _id }) => _id === this.openedDoctorView?.shareId);
      const doctor = share && doctorService.prepareDoctorDetails(share);
      if (doctor) this.#update(doctor);
    });
    doctorService.bind('sourceDoctorsChanged', ({ action, item }) => {
      if (action === 'itemchange') this.#update(item);
      if (action === 'itemadd') this.#showConnection(item);
    });
  }

  /** Reads the patient's doctors again, because they may have changed while the application was in the background. */
  async refreshDoctors(): Promise<void> {
    const { doctorService, shareService, viewService } = this.services;
    doctorService.invalidateDoctors();
    await doctorService.getDoctors();
    const shown = this.openedDoctorView;
    const doctor = doctorService.findDoctor(shown?.shareId ?? '');
    if (doctor) this.#update(doctor);
    // Closes the doctor's page if the doctor is no longer in the list. The page stays open if it was opened from
    // another screen, because such a doctor may never have been in the list. It also stays open if the list could not
    // be read.
    else if (shown?.shareId && !shown.viewMode && !shareService.problem)
      leaveGoneRecord(shown, () => viewService.leave(shown), this.services);
  }

  /** Handles a notification that a doctor has answered the patient's request, or has ended the connection. */
  async processPendingMessage({ shareId }: PushPayload): Promise<void> {
    if (!shareId) return;
    const { doctorService, moduleService, viewService } = this.services;
    await doctorService.getDoctors();
    const doctor = await doctorService.refreshDoctor(shareId);
    const isShown = viewService.getCurrentViewModel() === this.openedDoctorView && this.#shows(doctor);
    if (!doctor || isShown) return;
    const { displayName, initials, status } = doctor;
    const alertTexts: Partial<Record<number, string>> = texts.doctorStatusChangeAlert;
    const alertText = alertTexts[status ?? 0] ?? '';
    moduleService.getModuleByName('profile')?.showNotification({ displayName, initials, alertText });
  }

  /** Opens the page of a doctor from the patient's own list. */
  openDoctor(doctor: DoctorRecord): void {
    this.#open(doctor);
  }

  /** Opens the page of a doctor whom another screen shows, for example a conversation. */
  showDoctor(doctor: DoctorRecord): void {
    if (doctor.doctorId) this.#open(doctor, 'previewMode');
    // A connection without a doctor is a case or another request that nobody has taken yet.
    else this.showShareData(plainCopy(doctor.originalShare));
  }

  /** Opens the screen for choosing what the service's own doctors can see. `onChange` is called after each new choice.
   *  If the case was already sent, the choice is stored first, and `onChange` isn't called if that fails. */
  showShareData(share: Share, onChange?: (change: ShareChange) => void): void {
    const { dialogs, doctorService, loadingTool, viewService } = this.services;
    const viewModel = new ShareDataViewModel(this.services, share);
    viewModel.bind('shareChange', async (change) => {
      const { shareId, updateData } = change;
      try {
        if (shareId) await loadingTool.guardSlowSave(doctorService.updateDoctor(shareId, updateData));
      } catch (error) {
        void dialogs.showMessage(error);
        viewModel.shareComponent.refresh(share);
        return;
      }
      onChange?.(change);
    });
    viewService.navigateToView(shareDataView, viewModel);
  }

  /** Opens the page of a doctor from the directory. */
  showFoundVerifiedDoctor(doctor: DoctorRecord): void {
    this.#open(doctor, 'foundVerifiedDoctorMode');
  }

  /** Opens the page of one of the service's own doctors. */
  showOurDoctor(doctor: DoctorRecord): void {
    this.#open(doctor, 'ourDoctorMode');
  }

  #open(doctor: DoctorRecord, mode?: DoctorViewMode): void {
    if (doctor.isHospital) {
      this.#openHospital(doctor, mode);
      return;
    }
    const { reports, viewService } = this.services;
    if (mode === 'foundVerifiedDoctorMode') reports.trackEvent('foundDoctor', 'view', doctor.name);
    const viewModel = new DoctorDetailsViewModel(this.services, doctor, mode);
    viewModel.bind('askQuestion', (question) => this.#ask(question.doctor, question.service));
    viewModel.bind('requestToAddEvent', (request) => void this.#requestToAdd.start(request.doctor));
    viewModel.bind('subscribeDoctorEvent', (plan) =>
      goOnInMessages(this.services, (messages) => messages.subscribeDoctor(plan.doctor)),
    );
    viewModel.bind('deleteDoctor', () => void this.#delete(viewModel));
    viewModel.bind('shareChange', (change) => void this.#changeShare(viewModel, change));
    viewModel.bind('view_closed', () => {
      if (this.openedDoctorView === viewModel) this.openedDoctorView = undefined;
    });
    this.openedDoctorView = viewModel;
    viewService.navigateToView(viewOf(mode), viewModel);
  }

  #openHospital(hospital: DoctorRecord, viewMode?: DoctorViewMode): void {
    const { viewService } = this.services;
    const viewModel = new HospitalDetailsViewModel(this.services, hospital);
    viewModel.setOptions({ viewMode });
    viewModel.bind('deleteDoctor', () => void this.#delete(viewModel));
    viewModel.bind('doctorClick', ({ doctor }) => this.showFoundVerifiedDoctor(doctor));
    viewService.navigateToView(hospitalDetailsView, viewModel);
    void viewModel.load();
  }

  #ask(doctor: DoctorRecord, service?: object): void {
    const additionalData = { paymentServiceData: service };
    goOnInMessages(this.services, (messages) => messages.openConversation(doctor, { additionalData }));
  }

  async #delete(viewModel: DoctorDetailsViewModel | HospitalDetailsViewModel): Promise<void> {
    const { dialogs, doctorService, loadingTool, sectionService, viewService } = this.services;
    const doctor = plainCopy(viewModel.doctor);
    if (dialogs.checkForOffline()) return;
    if (!(await dialogs.showConfirm(format(texts.doctorDeleteConfirmation, doctor.displayName)))) return;
    const isDeleted = await loadingTool.guardSlowSave(doctorService.deleteDoctor(doctor), texts.deleting);
    if (isDeleted) loadingTool.tellDeleted();
    if (viewService.getCurrentViewModel() !== viewModel) return;
    // In the section "messages", goes back by two views: from the doctor's page, and from the conversation in which it
    // was opened. That conversation was deleted together with the doctor.
    if (sectionService.currentSection === 'search') sectionService.goToSection('search');
    else viewService.leave(viewModel, sectionService.currentSection === 'messages' ? 2 : 1);
  }

  /** Stores what a doctor can see. If the patient isn't connected yet, the choice is kept and sent with the
   *  connection. */
  async #changeShare(viewModel: DoctorDetailsViewModel, { shareId, updateData }: ShareChange): Promise<void> {
    const { dialogs, doctorService, loadingTool } = this.services;
    const { doctor } = viewModel;
    if (!shareId) {
      const originalShare = { ...plainCopy(doctor.originalShare), ...updateData };
      viewModel.updateDoctorView({ ...plainCopy(doctor), originalShare, originalDbThread: originalShare });
      return;
    }
    try {
      await loadingTool.guardSlowSave(doctorService.updateDoctor(shareId, updateData));
    } catch (error) {
      void dialogs.showMessage(error);
      viewModel.shareComponent.refresh(doctor.originalShare);
    }
  }

  /** Shows on the open doctor's page that the patient is now connected. For accounts with family members, the page
   *  isn't changed, because the user may want to send a request for somebody else. */
  #showConnection(doctor: DoctorRecord): void {
    const { activeProfileService } = this.services;
    const shown = this.openedDoctorView;
    const isShown = shown && !shown.shareId && shown.doctor.doctorId === doctor.doctorId;
    if (isShown && !activeProfileService.hasFamilyMembers()) shown.updateDoctorView(doctor);
  }

  #shows(doctor?: DoctorRecord): boolean {
    return doctor !== undefined && String(this.openedDoctorView?.shareId) === String(doctor.shareId);
  }

  #update(doctor: DoctorRecord): void {
    if (this.#shows(doctor)) this.openedDoctorView!.updateDoctorView(doctor);
  }
}
