import type { DoctorRecord } from '../../doctors';
import type { ViewEntry } from '../../shell/navigation/view-service';
import type { Services } from '../../shell/services';
import type { StepEvents, StepViewModel, WizardContext } from '../../shell/steps/wizard-step';
import { ViewModel } from '../../toolkit';

interface Person {
  _id: string;
  displayName: string;
  initials: string;
}

/** Step that asks which family member needs a doctor. The account holder comes first. */
export class SelectPatientViewModel extends ViewModel<StepEvents> implements StepViewModel {
  people: Person[] = [];
  doctor?: DoctorRecord;

  constructor(private readonly services: Pick<Services, 'activeProfileService' | 'profileService' | 'viewService'>) {
    super();
  }

  load(view: ViewEntry | undefined, context: WizardContext = {}): void {
    const { viewService } = this.services;
    this.doctor = context.otherRecipient as DoctorRecord | undefined;
    viewService.navigateToView(view!, this);
    viewService.showLoading(view!, this.#readPeople(), 'list');
  }

  /** Makes the chosen person the active one, because the next steps read and store this person's data. */
  select(childId: string): void {
    this.services.activeProfileService.show(childId);
    this.trigger('done', { result: { childId } });
  }

  onNavigateBack(): void {
    this.trigger('view_closed', {});
  }

  async #readPeople(): Promise<void> {
    this.people = await this.services.profileService.getAllFamilyMembers();
  }
}
