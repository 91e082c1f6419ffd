import { ViewModel } from '../../../toolkit';
import type { LabValue } from '../../model/bot-protocol';
import type { BotLabResult } from '../../model/bot-summary';
import { inLanguage, type LanguageMap } from '../../model/language-map';
import { type LabOption, type LabPanel, type LabTest, resultOf } from './lab-tests';

/** Laboratory panel with the results that the patient has entered. `values` is sent to the service, and contains only
 *  the results that are out of range. */
export interface PanelResult {
  panel: LanguageMap;
  outOfRange: BotLabResult[];
  inRange: BotLabResult[];
  values: LabValue[];
}

interface Member {
  test: LabTest;
  /** Id of the chosen result; 0 means that it is in range. */
  currentOption: number;
}

/** Results of one laboratory panel. Every test is in range until the patient changes it. */
export class LabPanelViewModel extends ViewModel {
  readonly panelTests: Member[];

  constructor(
    private readonly panel: LabPanel,
    private readonly add: (result: PanelResult) => void,
  ) {
    super();
    this.panelTests = panel.tests.map((test) => ({ test, currentOption: 0 }));
  }

  get name(): string {
    return inLanguage(this.panel.name);
  }

  onTestResultChange(member: Member, optionId: number): void {
    member.currentOption = optionId;
  }

  onAddPanel(): void {
    const resultsOf = (members: Member[]) =>
      members.map(({ currentOption, test }) => resultOf(test, find(test, currentOption)));
    const isOut = ({ currentOption }: Member) => currentOption !== 0;
    const out = this.panelTests.filter(isOut);
    this.add({
      panel: this.panel.name,
      outOfRange: resultsOf(out),
      inRange: resultsOf(this.panelTests.filter((member) => !isOut(member))),
      values: out.map(({ currentOption, test }) => ({ loinc: test.loinc, value: currentOption })),
    });
  }
}

const find = ({ options }: LabTest, id: number): LabOption =>
  options.find(({ optionId }) => optionId === id) ?? { optionId: id, name: '' };
