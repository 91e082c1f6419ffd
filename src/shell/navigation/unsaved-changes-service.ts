import { texts } from '../../localization';
import { BACK, RawService } from '../../toolkit';
import type { ShellServices } from '../services';
import type { BackReplacement } from './section-history';
import type { SectionChange } from './section-service';

type Needs = Pick<ShellServices, 'accountActions' | 'dialogs' | 'navigation' | 'sectionService'>;

/** Asks before what somebody typed is lost, whichever way they leave. */
export class UnsavedChangesService extends RawService {
  changesDiscarded = false;
  #isAsking = false;

  constructor(
    private readonly services: Needs,
    private readonly viewModel: { hasProfileChanges(): boolean; loading: boolean },
  ) {
    super();
  }

  /** Saved or given up: from now on the way is free. */
  discardChanges(): void {
    this.changesDiscarded = true;
  }

  shouldInterrupt(): boolean {
    return !this.changesDiscarded && this.viewModel.hasProfileChanges();
  }

  /** A second way out, tried while the question is open, is answered with it. While a save runs nobody is asked: its
   *  outcome decides. */
  showUnsavedChangesDialog(leave: () => void): void {
    if (this.#isAsking || this.viewModel.loading) return;
    this.#isAsking = true;
    const question = {
      message: texts.unsavedChangesDialogContent,
      title: texts.unsavedChangesDialogTitle,
      confirmButtons: `${texts.leave},${texts.stay}`,
    };
    void this.services.dialogs.showConfirmWithOptions(question).then((isLeaving) => {
      this.#isAsking = false;
      if (!isLeaving) return;
      this.discardChanges();
      leave();
    });
  }

  replaceBackView(): BackReplacement {
    if (!this.shouldInterrupt()) return undefined;
    this.showUnsavedChangesDialog(() => this.services.navigation.navigate(BACK));
    return { keepOldView: true };
  }

  onBeforeSectionChange(change: SectionChange): void {
    if (change.shouldSkipNavigation || !this.shouldInterrupt()) return;
    change.shouldSkipNavigation = true;
    this.showUnsavedChangesDialog(() => this.services.sectionService.goToSection(change.section));
  }

  onBeforeLogout(record: { cancelLogout: boolean }): void {
    if (!this.shouldInterrupt()) return;
    record.cancelLogout = true;
    this.showUnsavedChangesDialog(() => void this.services.accountActions.logout());
  }

  /** The browser has words of its own for it. */
  onBeforeUnload(event: BeforeUnloadEvent): void {
    if (this.shouldInterrupt()) event.preventDefault();
  }
}
