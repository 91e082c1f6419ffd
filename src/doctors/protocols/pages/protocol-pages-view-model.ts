import type { Slot } from 'vue';
import type { BackReplacement } from '../../../shell/navigation/section-history';
import type { Services } from '../../../shell/services';
import { plainCopy, ViewModel } from '../../../toolkit';
import type { BaseShowProtocolViewModel } from '../engine/base-show-protocol-view-model';

export interface PagesOptions {
  /** True if "Back" leaves all pages at once, and not only the current one. */
  closeOnBack?: boolean;
  /** True if the pages take the full height of the screen. */
  stretched?: boolean;
  /** True if the pages open with data that the patient has entered earlier, but that couldn't be saved then. The pages
   *  then count as changed from the beginning. */
  isUnsaved?: boolean;
}

/** The pages of a protocol come in one of two forms. If they are part of the protocol's layout, Vue draws all of them
 *  with one slot. Otherwise, the protocol's code has made one HTML element for each page. */
export type ProtocolPages = Slot | ArrayLike<HTMLElement>;

type PagesData = Record<string, unknown>;
type Needs = Pick<Services, 'navigation'>;

/** View model for the pages of a care protocol, on which the patient fills in one record step by step. The markup of
 *  the pages uses members of this class by name. */
export class ProtocolPagesViewModel extends ViewModel {
  /** data that the pages write to */
  component: PagesData;
  currentIndex = 0;
  /** number of pages, set by the screen */
  pageCount = 1;
  canClose = false;
  readonly #before: string;

  constructor(
    private readonly services: Needs,
    readonly pages: ProtocolPages,
    private readonly complete: (data: PagesData) => void,
    data: PagesData,
    readonly parent: BaseShowProtocolViewModel,
    readonly options: PagesOptions,
  ) {
    super();
    this.component = plainCopy(data);
    this.#before = options.isUnsaved ? '' : JSON.stringify(data);
  }

  /** Shows the page that is `step` pages further, or further back if `step` is negative. */
  showPage(step: number): void {
    const index = this.currentIndex + step;
    if (index < 0 || index >= this.pageCount) return;
    this.currentIndex = index;
    this.services.navigation.resetCurrentViewScroller();
  }

  finish(): void {
    if (this.canClose) return;
    this.canClose = true;
    this.services.navigation.goBack(1);
    this.complete(plainCopy(this.component));
  }

  /** Makes "Back" show the previous page. "Back" closes the view only if the first page is shown, if the patient has
   *  finished all pages, or if `closeOnBack` is set. */
  replaceBackView(): BackReplacement {
    if (this.options.closeOnBack || this.canClose || this.currentIndex === 0) return undefined;
    this.showPage(-1);
    return { keepOldView: true };
  }

  hasUnsavedChanges(): boolean {
    return !this.canClose && JSON.stringify(this.component) !== this.#before;
  }
}
