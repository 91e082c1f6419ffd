/*
 * Asks patients to confirm a visit before they write to a doctor who has `onlyVisitedPatients`
 * set. The same view model serves two routes: `confirmVisitedStep` puts it into a wizard, while
 * `checkConfirmVisitedDoctor` shows it on its own and waits for `done`. Both let
 * `needsConfirmation` decide, but only the wizard passes its own value for whether the connection
 * is new.
 */
import type { DoctorRecord } from '../../../doctors';
import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel, WizardStep } from '../../../shell/steps/wizard-step';
import { ViewModel } from '../../../toolkit';
import { NewMessageViews } from '../../views';
import { isOwnDoctors, type NewMessageContext } from '../new-message-context';

/** Step for doctors who accept only patients whom they have already met. The patient confirms that they have met the
 *  doctor. */
export class ConfirmVisitedDoctorViewModel extends ViewModel<StepEvents> implements StepViewModel {
  confirmed = false;

  constructor(private readonly services: Pick<Services, 'viewService'>) {
    super();
  }

  get waitConfirm(): boolean {
    return !this.confirmed;
  }

  load(view: ViewEntry | undefined): void {
    this.services.viewService.navigateToView(view!, this);
  }

  onContinue(): void {
    // Both routes take `done` as the confirmation, so it must not fire while `confirmed` is false.
    if (this.confirmed) this.trigger('done', {});
  }

  onNavigateBack(): void {
    this.trigger('view_closed', {});
  }
}

/**
 * The default applies only if `isNew` is undefined. With `isNewConnection: false`, even a doctor
 * without a `shareId` needs no confirmation.
 */
const needsConfirmation = ({ onlyVisitedPatients, shareId }: DoctorRecord, isNew = !shareId): boolean =>
  isNew && Boolean(onlyVisitedPatients);

export const confirmVisitedStep = (services: Pick<Services, 'viewService'>): WizardStep<NewMessageContext> => ({
  id: 'confirmVisitedDoctorView',
  view: NewMessageViews.confirmVisitedDoctorView,
  create: ({ isNewConnection, otherRecipient }) =>
    otherRecipient && !isOwnDoctors(otherRecipient) && needsConfirmation(otherRecipient, isNewConnection)
      ? new ConfirmVisitedDoctorViewModel(services)
      : undefined,
});

/** The promise never settles if the patient leaves the screen without confirming. */
export async function checkConfirmVisitedDoctor(
  doctor: DoctorRecord,
  services: Pick<Services, 'viewService'>,
): Promise<{ viewShown: boolean }> {
  if (!needsConfirmation(doctor)) return { viewShown: false };
  const viewModel = new ConfirmVisitedDoctorViewModel(services);
  await new Promise((resolve) => {
    // Listens before the view opens, so that no `done` is missed.
    viewModel.bind('done', resolve);
    viewModel.load(NewMessageViews.confirmVisitedDoctorView);
  });
  return { viewShown: true };
}
