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
    // The open doctor's page must show which data the doctor can really see.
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
    // Closes the doctor's page if the doctor is no longer in the patient's list. Pages with a `viewMode` stay open,
    // because they can also show doctors who aren't in the list. If the list couldn't be loaded (`shareService.problem`
    // is set), the page stays open too, because the doctor may still be in the list.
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
    // Until a doctor has taken the patient's request, there is no doctor's page to show.
    else this.showShareData(plainCopy(doctor.originalShare));
  }

  /** Opens the screen on which the patient chooses what health data the recipients of a request (`share`) can see. This
   *  screen is used only until somebody has taken the request, for example one of the service's own doctors. After
   *  that, the patient chooses the data on the doctor's page. */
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
    await loadingTool.guardSlowDelete(doctorService.deleteDoctor(doctor));
    if (viewService.getCurrentViewModel() !== viewModel) return;
    if (sectionService.currentSection === 'search') sectionService.goToSection('search');
    // In "messages", also leaves the conversation, because it was deleted with the doctor.
    else viewService.leave(viewModel, sectionService.currentSection === 'messages' ? 2 : 1);
  }

  /** Stores which health data the doctor can see. */
  async #changeShare(viewModel: DoctorDetailsViewModel, { shareId, updateData }: ShareChange): Promise<void> {
    const { dialogs, doctorService, loadingTool } = this.services;
    const { doctor } = viewModel;
    if (!shareId) {
      // Keeps the choice on the page, because the patient isn't connected to this doctor yet.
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

  /** Shows on the open doctor's page that the patient is now connected. */
  #showConnection(doctor: DoctorRecord): void {
    const { activeProfileService } = this.services;
    const shown = this.openedDoctorView;
    const isShown = shown && !shown.shareId && shown.doctor.doctorId === doctor.doctorId;
    // If there are family members, the page stays as it is: the user may want to connect another person.
    if (isShown && !activeProfileService.hasFamilyMembers()) shown.updateDoctorView(doctor);
  }

  #shows(doctor?: DoctorRecord): boolean {
    return doctor !== undefined && String(this.openedDoctorView?.shareId) === String(doctor.shareId);
  }

  #update(doctor: DoctorRecord): void {
    if (this.#shows(doctor)) this.openedDoctorView!.updateDoctorView(doctor);
  }
}
