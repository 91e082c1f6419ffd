import { hasUnicode } from '../../../shell/helpers/character-references';
import type { Services } from '../../../shell/services';
import { type OwnedKey, ownedKeys } from '../../../shell/storage/keys';
import { NameLookUp } from '../../core/name-look-up';
import type { TreatmentModule } from '../treatment-module';
import { MedicineInfoViews } from '../views';
import { MedicineInfoListViewModel } from './medicine-info-list-view-model';
import { MedicineInfoViewModel } from './medicine-info-view-model';

/** A medicine that the service knows by the name that was asked for. */
export interface MedicineInfo {
  name: string;
  /** a second name */
  rxName?: string;
  /** its leaflets; the last one counts */
  info: { setId: string }[];
}

/** Finds the leaflets of medicines and shows them. */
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

  /** Never rejects: without an answer the patient misses a leaflet, and nothing else. */
  async getMatchingTreatments(name: string): Promise<MedicineInfo[]> {
    // The catalogue has names in plain letters only.
    if (hasUnicode(name)) return [];
    return this.#lookUp.find(name).catch(() => []);
  }

  /** `canSelect`: a medicine of the list may give the item its name. */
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
