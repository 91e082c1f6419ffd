import type { PatientProfile } from '../../profile';
import { type FormServices, ScreenForm } from '../../shell/forms/screen-form';
import { isConflict } from '../../shell/requests/request-error';
import { plainCopy } from '../../toolkit';
import type { DoctorRecord } from '../model/doctor-record';

interface Events {
  requestSent: { doctor: DoctorRecord };
  /** Triggered when another device has sent the request while this form was open. */
  sentElsewhere: object;
}

/** Form with a request to a doctor who chooses their patients. Name and message may stay empty. */
export class AddDoctorRequestViewModel extends ScreenForm<'doctorService', Events> {
  name = '';
  message = '';

  constructor(
    services: FormServices<'doctorService'>,
    readonly doctor: DoctorRecord,
  ) {
    super(services);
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

  override hasUnsavedChanges(): boolean {
    return Boolean(this.message.trim());
  }

  protected override fail(error: unknown): void {
    if (isConflict(error)) this.trigger('sentElsewhere', {});
    else super.fail(error);
  }
}
