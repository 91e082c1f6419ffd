import type { Slot } from 'vue';
import type { BackReplacement } from '../../../shell/navigation/section-history';
import type { Services } from '../../../shell/services';
import { plainCopy, ViewModel } from '../../../toolkit';
import type { BaseShowProtocolViewModel } from '../engine/base-show-protocol-view-model';

export interface PagesOptions {
  /** The way back leaves the pages at once. */
  closeOnBack?: boolean;
  /** They take all the room of the screen. */
  stretched?: boolean;
  /** They begin with what somebody has entered before, and couldn't be recorded. */
  isUnsaved?: boolean;
}

/** What draws all pages, side by side, or the ready elements of the protocol's code. */
export type ProtocolPages = Slot | ArrayLike<HTMLElement>;

type PagesData = Record<string, unknown>;
type Needs = Pick<Services, 'navigation'>;

/** Pages of a care protocol that fill one record, one after another. The markup of the pages calls the members. */
export class ProtocolPagesViewModel extends ViewModel {
  /** what the pages write to */
  component: PagesData;
  currentIndex = 0;
  /** The screen counts them. */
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

  /** So many pages on; below zero back. */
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

  /** Leads through the pages first. */
  replaceBackView(): BackReplacement {
    if (this.options.closeOnBack || this.canClose || this.currentIndex === 0) return undefined;
    this.showPage(-1);
    return { keepOldView: true };
  }

  hasUnsavedChanges(): boolean {
    return !this.canClose && JSON.stringify(this.component) !== this.#before;
  }
}
