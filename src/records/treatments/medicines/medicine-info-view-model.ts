import { ViewModel } from '../../../toolkit';

/** View with the leaflet of a medicine. */
export class MedicineInfoViewModel extends ViewModel {
  constructor(
    readonly url: string,
    readonly name: string,
    /** Gives the treatment item from which this page was opened the name of this medicine. Missing if the item can't be
     *  renamed from this page. */
    readonly selectTreatment?: () => void,
  ) {
    super();
  }
}
