/*
 * Holds the medicines found for one name and passes the chosen one to a callback, so that whoever
 * opens the list decides what a choice does.
 */
import { format, texts } from '../../../localization';
import { ViewModel } from '../../../toolkit';
import type { MedicineInfo } from './medicine-info-service';

/** List of medicines that match an item's name. */
export class MedicineInfoListViewModel extends ViewModel {
  constructor(
    readonly medicineInfos: MedicineInfo[],
    readonly name: string,
    readonly openMedicineInfo: (info: MedicineInfo) => void,
  ) {
    super();
  }

  getMatchText(): string {
    return format(texts.treatmentInfoMatch, this.medicineInfos.length);
  }
}
