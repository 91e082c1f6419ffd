/*
 * Trims the typed code, refuses an empty one without sending a request, and otherwise looks it up
 * inside `submit`. The callback returns the step to take afterwards: open a connected doctor, show
 * a found one, or refuse the code.
 */
import { texts } from '../../localization';
import { ScreenForm } from '../../shell/forms/screen-form';
import { RequestError } from '../../shell/requests/request-error';

/** Form for finding a doctor by the code on the doctor's card. */
export class AddDoctorViewModel extends ScreenForm<'doctorService' | 'doctorsBindingService'> {
  code = '';

  async onContinue(): Promise<void> {
    const code = this.code.trim();
    if (!code) {
      this.refuse('code', texts.enterCodeText);
      return;
    }
    await this.submit(async () => {
      const { doctorService, doctorsBindingService } = this.services;
      const doctor = await doctorService.readDoctorByCode(code);
      if (!doctor) return () => this.#refuseCode();
      return () =>
        doctor.shareId
          ? doctorsBindingService.openDoctor(doctor)
          : doctorsBindingService.showFoundVerifiedDoctor(doctor);
    });
  }

  /**
   * A 404 reply gets the same refusal at the code field as a lookup that finds nobody.
   */
  protected override fail(error: unknown): void {
    if (error instanceof RequestError && error.status === 404) this.#refuseCode();
    else super.fail(error);
  }

  #refuseCode(): void {
    this.refuse('code', texts.specialistNotFound);
  }
}
