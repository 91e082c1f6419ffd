import { ViewModel } from '../../../toolkit';

/** View with the leaflet of a medicine. */
export class MedicineInfoViewModel extends ViewModel {
  constructor(
    readonly url: string,
    readonly name: string,
    /** gives the item the name of this medicine; missing if the item can't be renamed */
    readonly selectTreatment?: () => void,
  ) {
    super();
  }
}
