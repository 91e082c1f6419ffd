import { texts } from '../../../localization';
import { offlineError } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import { type OwnedKey, ownedKeys } from '../../../shell/storage/keys';
import { NameLookUp } from '../../core/name-look-up';
import type { ConditionModule } from '../condition-module';
import { ConditionInfoViews } from '../views';
import type { Summary } from './medical-information';

/** Illness in the service's catalogue. */
export interface ConditionInfo {
  name: string;
  /** second name, shown below the first one */
  rxName?: string;
  icdCodes: string[];
}

/** Texts about an illness, as a view shows them. */
export interface ConditionInfoViewModel {
  name: string;
  summaries: Summary[];
  /** Renames the patient's condition to this illness. It is missing for a past condition, which can't be renamed. It is
   *  also missing if only one illness matches the condition's name, because there is then nothing to choose from. */
  select?: () => void;
}

export interface ConditionInfoListViewModel {
  conditionInfos: ConditionInfo[];
  name: string;
  open(info: ConditionInfo): void;
}

/** Finds illnesses that match the name of a condition, and shows texts about them. */
export class ConditionInfoService {
  readonly #lookUp: NameLookUp<ConditionInfo>;

  constructor(
    private readonly services: Services,
    private readonly module: ConditionModule,
  ) {
    this.#lookUp = new NameLookUp<ConditionInfo>(services, {
      path: 'conditions',
      listKey: ownedKeys.conditionList,
      foundKey: ownedKeys.condition as OwnedKey<ConditionInfo[]>,
      version: () => services.user.conditionInfoVersion ?? '',
    });
  }

  /** If the request fails, resolves with an empty list: missing medical texts are no reason to show an error. */
  getMatchingConditions(name: string): Promise<ConditionInfo[]> {
    return this.#lookUp.find(name).catch(() => []);
  }

  /** Shows the illnesses that match a name. `canSelect`: whether the patient can rename the condition to one of these
   *  illnesses. */
  showList(conditionInfos: ConditionInfo[], name: string, canSelect: boolean): void {
    const list = { conditionInfos, name, open: (info: ConditionInfo) => this.showInfo(info, canSelect) };
    this.services.viewService.navigateToView(ConditionInfoViews.showList, list);
  }

  showInfo({ icdCodes, name }: ConditionInfo, canSelect = false): void {
    const { medicalInformation, viewService } = this.services;
    const select = canSelect ? () => void this.module.selectConditionInfo(name) : undefined;
    viewService.navigateToView(ConditionInfoViews.showInfo, async () => {
      const { isUnavailable, summaries } = await medicalInformation.find(icdCodes);
      if (summaries.length) return { name, summaries, select };
      throw isUnavailable ? texts.noConditionInfoMessage : offlineError();
    });
  }
}
