import { format, texts } from '../../../localization';
import { ViewModel } from '../../../toolkit';

export interface MedicineInteraction {
  nameResolved: string;
  targetNameResolved: string;
  description: string;
  /** in words; "N/A" when nobody has graded it */
  severity: string;
}

/** How the medicines for a condition get on with each other. */
export class MedicineInteractionsViewModel extends ViewModel {
  constructor(
    readonly interactions: MedicineInteraction[],
    /** why nothing could be checked */
    readonly requirement = '',
  ) {
    super();
  }

  get hasNoInteractions(): boolean {
    return !this.interactions.length;
  }

  getHeaderDescription(): string {
    const { length } = this.interactions;
    if (length > 1) return format(texts.moreInteractionsFound, length);
    return length ? texts.oneInteractionFound : texts.hasNoInteractions;
  }

  shouldShowSeverity({ severity }: MedicineInteraction): boolean {
    return Boolean(severity) && severity !== 'N/A';
  }
}
