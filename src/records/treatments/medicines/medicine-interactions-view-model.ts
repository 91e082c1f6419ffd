import { format, texts } from '../../../localization';
import { ViewModel } from '../../../toolkit';

export interface MedicineInteraction {
  nameResolved: string;
  targetNameResolved: string;
  description: string;
  /** text, or "N/A" if the severity is unknown */
  severity: string;
}

/** View with the interactions between the medicines of a condition. */
export class MedicineInteractionsViewModel extends ViewModel {
  constructor(
    readonly interactions: MedicineInteraction[],
    /** text that says why nothing could be checked, such as too few medicines */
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
