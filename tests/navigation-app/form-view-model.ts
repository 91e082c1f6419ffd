import type { SectionChange } from '../../src/shell/navigation/section-service';
import type { Services } from '../../src/shell/services';
import { BACK, ViewModel } from '../../src/toolkit';

/** A changed text is left only when the user says so. */
export class FormViewModel extends ViewModel {
  text = '';
  /** What to do when the text is discarded; while it is set, the question is open. */
  leave?: () => void;

  constructor(private readonly services: Pick<Services, 'navigation' | 'sectionService'>) {
    super();
  }

  discard(): void {
    const { leave } = this;
    this.text = '';
    this.leave = undefined;
    leave?.();
  }

  stay(): void {
    this.leave = undefined;
  }

  onBeforeSectionChange(change: SectionChange): void {
    if (!this.text) return;
    change.shouldSkipNavigation = true;
    this.leave = () => this.services.sectionService.goToSection(change.section);
  }

  replaceBackView(): { keepOldView: true } | undefined {
    if (!this.text) return;
    this.leave = () => this.services.navigation.navigate(BACK);
    return { keepOldView: true };
  }
}
