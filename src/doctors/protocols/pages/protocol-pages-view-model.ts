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
}

type PagesData = Record<string, unknown>;

/** Pages of a care protocol that fill one record, one after another. The markup of the pages calls the members. */
export class ProtocolPagesViewModel extends ViewModel {
  /** what the pages write to */
  component: PagesData;
  currentIndex = 0;
  /** The screen counts them. */
  pageCount = 1;
  canClose = false;

  constructor(
    private readonly services: Pick<Services, 'navigation'>,
    /** draws all pages, side by side */
    readonly pages: Slot,
    private readonly complete: (data: PagesData) => void,
    data: PagesData,
    readonly parent: BaseShowProtocolViewModel,
    readonly options: PagesOptions,
  ) {
    super();
    this.component = plainCopy(data);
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
}
