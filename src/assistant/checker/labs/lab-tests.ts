import type { Services } from '../../../shell/services';
import type { CommonLabTest, CommonLabTests } from '../../model/bot-protocol';
import type { BotLabResult } from '../../model/bot-summary';
import type { LanguageMap } from '../../model/language-map';

declare module '../../../shell/services' {
  interface Services {
    commonLabTests: CommonLabTestList;
  }
}

export interface LabOption {
  optionId: number;
  name: LanguageMap;
}

export interface LabTest {
  name: LanguageMap;
  loinc: string;
  /** Possible results of the test. */
  options: LabOption[];
}

export interface LabPanel {
  name: LanguageMap;
  tests: LabTest[];
}

/** Laboratory test or panel that a search has found. */
export type FoundLab = CommonLabTest | { isPanel: true; name: LanguageMap; tests: CommonLabTest[] };

export const isPanel = (lab: LabTest | LabPanel): lab is LabPanel => 'tests' in lab;

interface LabLists {
  tests: LabTest[];
  panels: LabPanel[];
}

/** The most common laboratory tests and panels. They are loaded once and kept until the page closes. */
export class CommonLabTestList {
  #lists?: LabLists;
  #options: LabOption[] = [];

  constructor(private readonly services: Pick<Services, 'requests'>) {}

  /** Resolves with the common tests and panels. Rejects with an error that can be shown to the user. The next call then
   *  tries again. */
  async read(lang: string, gender: 'M' | 'F'): Promise<LabLists> {
    this.#lists ??= this.#take(
      await this.services.requests.postJSON<CommonLabTests>('commonLabTests', { lang, gender }),
    );
    return this.#lists;
  }

  /** Converts a search result to a test or panel. This works only after `read` has loaded the lists. */
  labOf(found: FoundLab): LabTest | LabPanel {
    if ('isPanel' in found) return { name: found.name, tests: found.tests.map((test) => this.#testOf(test)) };
    return this.#testOf(found);
  }

  #take({ options, panels, panelTests, tests }: CommonLabTests): LabLists {
    this.#options = options;
    const members = panelTests.map((test) => this.#testOf(test));
    return {
      tests: tests.map((test) => this.#testOf(test)),
      panels: panels.map(({ name, tests: codes }) => ({
        name,
        tests: codes.flatMap((code) => members.find(({ loinc }) => loinc === code) ?? []),
      })),
    };
  }

  #testOf({ name, tests: [measured] }: CommonLabTest): LabTest {
    const { loinc, options } = measured!;
    return {
      name,
      loinc,
      options: options.flatMap((id) => this.#options.find(({ optionId }) => optionId === id) ?? []),
    };
  }
}

export const resultOf = ({ name }: Pick<LabTest, 'name'>, { name: resultText, optionId }: LabOption): BotLabResult => ({
  name,
  resultText,
  css: { isNormal: optionId === 0, isLow: optionId < 0, isHigh: optionId > 0 },
});
