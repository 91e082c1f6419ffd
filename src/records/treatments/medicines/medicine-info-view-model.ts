import { ViewModel } from '../../../toolkit';

/** View with the leaflet of a medicine. */
export class MedicineInfoViewModel extends ViewModel {
  constructor(
    readonly url: string,
    readonly name: string,
    /** renames the item to this medicine; missing if that isn't possible */
    readonly selectTreatment?: () => void,
  ) {
    super();
  }
}
