import { hasUnicode } from '../../../shell/helpers/character-references';
import type { Services } from '../../../shell/services';
import { type OwnedKey, ownedKeys } from '../../../shell/storage/keys';
import { NameLookUp } from '../../core/name-look-up';
import type { TreatmentModule } from '../treatment-module';
import { MedicineInfoViews } from '../views';
import { MedicineInfoListViewModel } from './medicine-info-list-view-model';
import { MedicineInfoViewModel } from './medicine-info-view-model';

/** Medicine that the service has found for a name. */
export interface MedicineInfo {
  name: string;
  /** second name, shown below the first one */
  rxName?: string;
  /** leaflets of the medicine, of which the last one is shown */
  info: { setId: string }[];
}

/** Finds and shows the leaflets of medicines. */
export class MedicineInfoService {
  readonly #lookUp: NameLookUp<MedicineInfo>;

  constructor(
    private readonly services: Pick<Services, 'dialogs' | 'requests' | 'storageService' | 'user' | 'viewService'>,
    private readonly module: TreatmentModule,
  ) {
    this.#lookUp = new NameLookUp<MedicineInfo>(services, {
      path: 'treatments',
      listKey: ownedKeys.medicineList,
      foundKey: ownedKeys.medicine as OwnedKey<MedicineInfo[]>,
      version: () => services.user.medicineHtmlsBasePath ?? '',
    });
  }

  async getMatchingTreatments(name: string): Promise<MedicineInfo[]> {
    // The catalogue contains only names in English letters.
    if (hasUnicode(name)) return [];
    // Errors are ignored, because the patient can do without leaflets.
    return this.#lookUp.find(name).catch(() => []);
  }

  /** Shows the medicines that match a name. `canSelect`: whether the patient can rename the item to one of these
   *  medicines. */
  showList(medicineInfos: MedicineInfo[], name: string, canSelect: boolean): void {
    const list = new MedicineInfoListViewModel(medicineInfos, name, (info) => this.showInfo(info, canSelect));
    this.services.viewService.navigateToView(MedicineInfoViews.showList, list);
  }

  showInfo({ info, name }: MedicineInfo, canSelect = false): void {
    if (this.services.dialogs.checkForOffline()) return;
    const url = `${this.services.user.medicineHtmlsBasePath}/${info.at(-1)?.setId}/index.html`;
    const select = canSelect ? () => this.module.selectTreatmentName(name) : undefined;
    this.services.viewService.navigateToView(MedicineInfoViews.showInfo, new MedicineInfoViewModel(url, name, select));
  }
}
