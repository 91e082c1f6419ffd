import { config } from '../../config';
import type { DoctorRecord, StoredShare } from '../../doctors';
import { texts } from '../../localization';
import type { AppLink } from '../../platform/native-shell';
import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { loadDoctorAssets } from './doctor-assets';
import { decoded } from './doctor-cookies';
import { updateIsolation } from './isolation';
import { PartnerAccounts } from './partner-accounts';

interface SearchScreen {
  refreshIsolationState?(): void;
  reloadLocationData?(): unknown;
}

/** Opens links that doctors and clinics give to their patients. */
export class DoctorLinks {
  constructor(private readonly services: Services) {}

  /** Opens a doctor's link. `token` is the end of the link, with the doctor's code after a slash: "partner/WEBER". */
  async open(token: string, link?: AppLink): Promise<void> {
    const code = decoded(token.split('/')[1] ?? '');
    const { appointment_id: appointmentId, subView } = link?.params ?? {};
    if (!code && !appointmentId) return;
    const { reports, site } = this.services;
    if (code && !config.isDesktopApp) loadDoctorAssets(code, site.root);
    try {
      if (appointmentId) await this.openShareByAppointmentId(appointmentId, subView);
      else await this.loadDoctorByCode(code.toUpperCase());
    } catch (error) {
      reports.trackError(error);
      const isMissing = error instanceof RequestError && error.status === 404;
      // The original error lets `AppRequests` open the link again later, for example after a lost connection.
      if (!isMissing) throw error;
      if (code) throw texts.specialistNotFound;
    }
    // Not awaited, because `offer` waits until the patient has answered a question.
    if (config.isVemoraCore) void new PartnerAccounts(this.services).offer(link?.params.ordavio);
  }

  /** Opens the conversation about an appointment of the booking platform. If `subView` is given, this view opens in the
   *  conversation. */
  async openShareByAppointmentId(appointmentId: string, subView?: string): Promise<void> {
    const { messageController, requests } = this.services;
    const share = await requests.getJSON<StoredShare | null>(
      `getShareByOrdavioAppointmentId/${encodeURIComponent(appointmentId)}`,
    );
    if (!share) return;
    await messageController.openThreadView(share._id);
    if (!subView) return;
    await messageController.refreshThreadView(share._id);
    messageController.openThreadSubView(subView, { appointmentId });
  }

  /** Opens the patient's conversation with the doctor. If there is none, opens the doctor's page, or a new conversation
   *  if `startMessage` is true. */
  async loadDoctorByCode(code: string, { startMessage = false } = {}): Promise<DoctorRecord | undefined> {
    const { doctorsBindingService, doctorService, messageController, moduleService } = this.services;
    const { doctor, previewShareId } = await doctorService.readDoctorViewInfoByCode(code);
    if (!doctor) return;
    moduleService.getModuleByName('calendars')?.setPendingRefresh();
    this.#followIsolation(doctor);
    if (previewShareId) await messageController.openThreadView(previewShareId);
    else if (startMessage) await messageController.navigateToNewMessage(doctor);
    else doctorsBindingService.showFoundVerifiedDoctor(doctor);
    return doctor;
  }

  #followIsolation(doctor: DoctorRecord): void {
    const hasChanged = updateIsolation(doctor);
    const search = this.services.viewService.getViewById('#tabstrip-search')?.viewModel as SearchScreen | undefined;
    search?.refreshIsolationState?.();
    if (hasChanged) void search?.reloadLocationData?.();
  }
}
