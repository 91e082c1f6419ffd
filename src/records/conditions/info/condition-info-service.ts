import { texts } from '../../../localization';
import { offlineError } from '../../../shell/requests/request-error';
import type { Services } from '../../../shell/services';
import { type OwnedKey, ownedKeys } from '../../../shell/storage/keys';
import { NameLookUp } from '../../core/name-look-up';
import type { ConditionModule } from '../condition-module';
import { ConditionInfoViews } from '../views';
import type { Summary } from './medical-information';

/** An illness of the service's catalogue. */
export interface ConditionInfo {
  name: string;
  /** a second name */
  rxName?: string;
  icdCodes: string[];
}

/** What can be read about an illness; where it can be chosen, a press on "Select" gives the condition its name. */
export interface ConditionInfoViewModel {
  name: string;
  summaries: Summary[];
  select?: () => void;
}

export interface ConditionInfoListViewModel {
  conditionInfos: ConditionInfo[];
  name: string;
  open(info: ConditionInfo): void;
}

/** Finds what a condition may be, and what the public knows about it. */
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

  /** Never rejects: without an answer the way to the information isn't shown, and nothing else is lost. */
  getMatchingConditions(name: string): Promise<ConditionInfo[]> {
    return this.#lookUp.find(name).catch(() => []);
  }

  /** `canSelect`: the condition can still get another name. */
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
