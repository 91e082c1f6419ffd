import { ViewModel } from '../../../toolkit';
import type { LabValue } from '../../model/bot-protocol';
import type { BotLabResult } from '../../model/bot-summary';
import { inLanguage, type LanguageMap } from '../../model/language-map';
import { type LabOption, type LabPanel, type LabTest, resultOf } from './lab-tests';

/** A panel with what the patient has entered. Only what is out of range reaches the service. */
export interface PanelResult {
  panel: LanguageMap;
  outOfRange: BotLabResult[];
  inRange: BotLabResult[];
  values: LabValue[];
}

interface Member {
  test: LabTest;
  /** 0: in range */
  currentOption: number;
}

/** The results of one panel. All are in range unless the patient says otherwise. */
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
