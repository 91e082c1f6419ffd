/*
 * Prepares the texts for one ranked condition and its treatments. The constructor computes them
 * once, so a later change of the ranking doesn't affect an open view; only `isExplained` changes.
 */
import { formatNumber, texts } from '../../../localization';
import { ViewModel } from '../../../toolkit';
import { type ConditionEntry, capitalize, conditionPeriod, scoresOf } from './efficiency-rules';

interface TreatmentFacts {
  name: string;
  facts: { label: string; text: string }[];
}

/** View with figures about each treatment of one condition. */
export class TreatmentEfficiencyDetailsViewModel extends ViewModel {
  readonly condition: string;
  readonly conditionPeriod: string;
  readonly treatments: TreatmentFacts[];
  isExplained = false;

  constructor({ allTreatments, condition }: ConditionEntry) {
    super();
    this.condition = condition;
    // Any row of the group belongs to this condition, and the type `ConditionRows` guarantees a
    // first one.
    this.conditionPeriod = conditionPeriod(allTreatments[0]);
    this.treatments = allTreatments.map((row) => {
      // One of the two scores is `texts.notAvailable`, depending on `isDirect`. Both are listed
      // anyway, so each treatment has the same facts in the same order.
      const { direct, indirect } = scoresOf(row);
      return {
        name: capitalize(row.treatmentItemName),
        facts: [
          { label: texts.days, text: formatNumber(row.days, 0) },
          { label: texts.severityDelta, text: formatNumber(row.severityDelta, 20) },
          { label: texts.directEfficiency, text: direct },
          { label: texts.indirectEfficiency, text: indirect },
          { label: texts.symptom, text: row.symptomNames[0] ?? '' },
        ],
      };
    });
  }

  howIsEfficiencyCalculated(): void {
    this.isExplained = !this.isExplained;
  }
}
