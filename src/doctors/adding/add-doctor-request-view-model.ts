import { texts } from '../../localization';
import type { PatientProfile } from '../../profile';
import type { BackReplacement } from '../../shell/navigation/section-history';
import type { Services } from '../../shell/services';
import { BACK, FormViewModel, plainCopy } from '../../toolkit';
import type { DoctorRecord } from '../model/doctor-record';

interface Events {
  requestSent: { doctor: DoctorRecord };
}

type Needs = Pick<Services, 'dialogs' | 'doctorService' | 'loadingTool' | 'navigation'>;

/** A few words to a doctor who chooses their patients. Both may stay empty. */
export class AddDoctorRequestViewModel extends FormViewModel<Events> {
  name = '';
  message = '';
  #isGivenUp = false;

  constructor(
    private readonly services: Needs,
    readonly doctor: DoctorRecord,
  ) {
    super();
  }

  setPatientName({ firstName = '', lastName = '' }: PatientProfile): void {
    this.name = `${firstName} ${lastName}`.trim();
  }

  async onSend(): Promise<void> {
    const { doctorService, loadingTool } = this.services;
    await this.submit(async () => {
      const request = doctorService.saveNewDoctor(plainCopy(this.doctor), this.name.trim(), this.message.trim());
      const doctor = await loadingTool.guardSlowSave(request);
      this.message = '';
      return () => this.trigger('requestSent', { doctor });
    });
  }

  cancel(): void {
    this.services.navigation.navigate(BACK);
  }

  /** What was written isn't lost without a question. */
  replaceBackView(): BackReplacement {
    if (this.#isGivenUp || !this.message.trim()) return undefined;
    void this.#askToLeave();
    return { keepOldView: true };
  }

  protected override fail(error: unknown): void {
    void this.services.dialogs.showMessage(error);
  }

  async #askToLeave(): Promise<void> {
    const { cancelNewMessage_confirmButtons: confirmButtons, cancelNewMessage_confirmMessage: message } = texts;
    this.#isGivenUp = await this.services.dialogs.showConfirmWithOptions({ confirmButtons, message });
    if (this.#isGivenUp) this.cancel();
  }
}
