import { ViewModel } from '../../../toolkit';

/** The leaflet of a medicine. */
export class MedicineInfoViewModel extends ViewModel {
  constructor(
    readonly url: string,
    readonly name: string,
    /** gives the item this medicine's name, where that can be chosen */
    readonly selectTreatment?: () => void,
  ) {
    super();
  }
}
