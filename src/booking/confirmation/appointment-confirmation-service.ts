import { texts } from '../../localization';
import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { confirmAppointmentView } from '../views';
import { type AppointmentInfo, type AppointmentRefusal, type ConfirmationLink, pathOf } from './appointment-info';
import { ConfirmAppointmentViewModel } from './confirm-appointment-view-model';

/** Handles the link by which a patient confirms an appointment or pays for it. */
export class AppointmentConfirmationService {
  constructor(private readonly services: Services) {}

  /** `token` is the end of the link, such as "de/4711". */
  async open(token: string): Promise<void> {
    const [country, code] = token.split('/');
    if (!country || !code) return;
    const link = { country, code };
    const info = await this.#read(link);
    if (info.confirmed && !info.payUrl) await this.#openConversation(info);
    else this.services.viewService.navigateToView(confirmAppointmentView, this.#createScreen(info, link));
  }

  #createScreen(info: AppointmentInfo, link: ConfirmationLink): ConfirmAppointmentViewModel {
    const screen = new ConfirmAppointmentViewModel(this.services, info, link);
    void screen.fillForm();
    return screen;
  }

  async #read(link: ConfirmationLink): Promise<AppointmentInfo> {
    const { navigation, requests } = this.services;
    const reading = requests.getJSON<AppointmentInfo>(`getOrdavioAppointmentInfo/${pathOf(link)}`);
    void navigation.guardSlowPromise(reading).catch(() => {});
    try {
      return await reading;
    } catch (error) {
      const { appointment, errorCode, errorMessage } = refusalOf(error);
      if (errorCode === 'ALREADY_CONFIRMED' && appointment) return appointment;
      throw errorMessage || texts.confirmAppointmentGeneralError;
    }
  }

  async #openConversation({ doctorId }: AppointmentInfo): Promise<void> {
    const { cacheService, doctorService, moduleService } = this.services;
    let doctor = await doctorService.findConnectedDoctor(doctorId);
    if (!doctor) {
      // A new appointment adds its doctor to the patient's list of doctors. The cached list may be older, so the list
      // is loaded again.
      cacheService.outdate('shares');
      doctorService.invalidateDoctors();
      doctor = await doctorService.findConnectedDoctor(doctorId);
    }
    if (!doctor?.shareId) throw texts.confirmAppointmentGeneralError;
    await moduleService.getModuleByName('messages')?.openThreadView(doctor.shareId);
  }
}

function refusalOf(error: unknown): AppointmentRefusal {
  try {
    return (error instanceof RequestError && JSON.parse(error.replyText)) || {};
  } catch {
    // A response without JSON doesn't come from the booking partner, so it contains no reason for the error.
    return {};
  }
}
