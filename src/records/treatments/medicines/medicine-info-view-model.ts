import { ViewModel } from '../../../toolkit';

/** View with the leaflet of a medicine. */
export class MedicineInfoViewModel extends ViewModel {
  constructor(
    readonly url: string,
    readonly name: string,
    /** Renames the treatment item from which this page was opened. The item's new name is that of this medicine.
     *  Missing if the item can't be renamed from this page. */
    readonly selectTreatment?: () => void,
  ) {
    super();
  }
}
