import type { DoctorRecord } from '../../doctors';
import type { ViewEntry } from '../../shell/navigation/view-service';
import type { Services } from '../../shell/services';
import type { StepEvents, StepViewModel } from '../../shell/steps/wizard-step';
import { ViewModel } from '../../toolkit';

type Needs = Pick<Services, 'doctorService' | 'viewService'>;

/** Step in which the patient chooses the recipient: one of their own doctors, or the service's doctors. */
export class SelectOtherRecipientViewModel extends ViewModel<StepEvents> implements StepViewModel {
  doctors: DoctorRecord[] = [];

  constructor(private readonly services: Needs) {
    super();
  }

  load(view: ViewEntry | undefined): void {
    const { viewService } = this.services;
    viewService.navigateToView(view!, this);
    viewService.showLoading(view!, this.#readDoctors(), 'list');
  }

  onSelectVemoraDoctor(): void {
    this.trigger('done', { result: { otherRecipient: this.services.doctorService.getVemoraDoctor() } });
  }

  onSelectUserDoctor(otherRecipient: DoctorRecord): void {
    this.trigger('done', { result: { otherRecipient } });
  }

  /** Deletes the choice, so that the patient is asked again the next time. */
  onNavigateBack(): void {
    this.trigger('view_closed', { onClose: (_wizard, context) => delete context.otherRecipient });
  }

  async #readDoctors(): Promise<void> {
    const doctors = await this.services.doctorService.getKnownDoctors();
    this.doctors = doctors.filter(({ isAccepted, isPendingPrepayment }) => isAccepted && !isPendingPrepayment);
  }
}
