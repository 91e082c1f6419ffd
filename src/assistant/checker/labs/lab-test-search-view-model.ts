import { texts } from '../../../localization';
import { NameSearch } from '../../../shell/search/name-search';
import type { Services } from '../../../shell/services';
import { BACK } from '../../../toolkit';
import type { BotState } from '../bot-state';
import { BotViews } from '../views';
import { LabPanelViewModel, type PanelResult } from './lab-panel-view-model';
import { type FoundLab, isPanel, type LabPanel, type LabTest } from './lab-tests';

/** Search for a laboratory test, or for a panel whose results are entered next. */
export class LabTestSearchViewModel extends NameSearch<LabTest | LabPanel, object, FoundLab> {
  /** Undefined if the patient has gone back without a choice. */
  chosen?: LabTest | PanelResult;
  tests: LabTest[] = [];
  panels: LabPanel[] = [];

  constructor(
    private readonly services: Services,
    private readonly state: Pick<BotState, 'genderId'>,
  ) {
    super(services, { kind: 'botlabtest', read: (found) => found.map((lab) => services.commonLabTests.labOf(lab)) });
  }

  /** Loads the common tests and panels. If that fails, the view shows an error message and closes. */
  onViewBound(): void {
    this.services.viewService.showLoading(BotViews.labTest, this.#load(), 'list');
  }

  choose(lab: LabTest | LabPanel): void {
    const { navigation, viewService } = this.services;
    if (isPanel(lab)) {
      const panel = new LabPanelViewModel(lab, (result) => {
        this.chosen = result;
        navigation.goBack(2);
      });
      viewService.navigateToView(BotViews.labPanel, panel);
      return;
    }
    this.chosen = lab;
    this.navigateBack();
  }

  navigateBack(): void {
    this.services.navigation.navigate(BACK);
  }

  async #load(): Promise<void> {
    const gender = this.state.genderId === 1 ? 'M' : 'F';
    Object.assign(this, await this.services.commonLabTests.read(texts._language, gender));
  }
}
