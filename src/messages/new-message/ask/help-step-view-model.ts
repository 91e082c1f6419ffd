import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel } from '../../../shell/steps/wizard-step';
import { ViewModel } from '../../../toolkit';

type Needs = Pick<Services, 'storageService' | 'viewService'>;

/** Step with an explanation. After a press on "I got it", it is never shown again. "Skip" hides it only this time. */
export class HelpStepViewModel extends ViewModel<StepEvents> implements StepViewModel {
  static isHelpShown({ storageService }: Pick<Needs, 'storageService'>, key: string): boolean {
    return storageService.getItem(key) === 'true';
  }

  constructor(
    private readonly services: Needs,
    readonly helpKey: string,
  ) {
    super();
  }

  load(view: ViewEntry | undefined): void {
    this.services.viewService.navigateToView(view!, this);
  }

  onContinue(): void {
    this.services.storageService.setItem(this.helpKey, 'true');
    this.trigger('done', {});
  }

  onSkip(): void {
    this.trigger('done', {});
  }

  onNavigateBack(): void {
    this.trigger('view_closed', {});
  }
}
