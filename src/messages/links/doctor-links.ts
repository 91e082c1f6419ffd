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

/** Links that doctors and clinics hand to their patients. */
export class DoctorLinks {
  constructor(private readonly services: Services) {}

  /** `token` is what follows "/viewdoctor/": something of the issuer's, and the doctor's code. */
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
      // After a lost line the link still has to open.
      if (!isMissing) throw error;
      if (code) throw texts.specialistNotFound;
    }
    // The patient may take their time to answer.
    if (config.isVemoraCore) void new PartnerAccounts(this.services).offer(link?.params.ordavio);
  }

  /** The conversation about an appointment of the booking platform, or what `subView` names in it. */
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

  /** Opens the patient's conversation with the doctor, or else the doctor; with `startMessage` a new conversation. */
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
