/*
 * Holds the fetched rows and the chosen filter for the efficiency report and its options form.
 * `fetch` must run first, because the other methods work on the stored `data`.
 */
import { texts } from '../../../localization';
import { getDecodedValue } from '../../../shell/helpers/character-references';
import type { Services } from '../../../shell/services';
import {
  type ConditionEntry,
  type ConditionRows,
  conditionPeriod,
  groupByCondition,
  rankConditions,
} from './efficiency-rules';

export interface ConditionOption {
  conditionId: string;
  condition: string;
  conditionPeriod: string;
  checked: boolean;
}

/** Reads how well treatments worked, and remembers which conditions the user wants to compare. */
export class TreatmentEfficiencyService {
  data: ConditionRows[] = [];
  /** ids of the conditions that are compared; empty for all */
  filters: string[] = [];

  constructor(private readonly services: Pick<Services, 'server'>) {}

  async fetch(): Promise<ConditionRows[]> {
    const rows = await this.services.server.treatmentEfficiency.getAll();
    // Names are decoded before grouping, so ranking, details and options all receive readable
    // ones. Groups go by id, so two conditions that both become `texts.unknownCondition` stay
    // separate.
    this.data = groupByCondition(
      rows.map((row) => ({
        ...row,
        conditionName: getDecodedValue(row.conditionName) || texts.unknownCondition,
        treatmentItemName: getDecodedValue(row.treatmentItemName),
        symptomNames: row.symptomNames.map(getDecodedValue),
      })),
    );
    return this.data;
  }

  conditionsData(shownNames: number): ConditionEntry[] {
    return rankConditions(this.data, shownNames, this.filters);
  }

  /**
   * With no filter, nothing is checked although the report shows all conditions. Pressing "Done"
   * with nothing checked therefore shows all of them again.
   */
  conditionsOptions(): ConditionOption[] {
    return this.data.map(([row]) => ({
      conditionId: row.conditionId,
      condition: row.conditionName,
      conditionPeriod: conditionPeriod(row),
      checked: this.filters.includes(row.conditionId),
    }));
  }
}
