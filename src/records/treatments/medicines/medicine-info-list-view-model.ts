import { format, texts } from '../../../localization';
import { ViewModel } from '../../../toolkit';
import type { MedicineInfo } from './medicine-info-service';

/** Medicines that an item's name may mean. */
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
