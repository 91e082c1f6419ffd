import { getDecodedValue } from '../../../shell/helpers/character-references';
import type { Services } from '../../../shell/services';
import type { Chart } from '../../../widgets/charts/chart';
import type { Condition } from '../../model/condition';
import type { Treatment } from '../../model/treatment';
import type { ListedCondition } from '../history/condition-history-service';
import { symptomsChart } from './symptoms-chart';
import { treatmentsChart } from './treatments-chart';

/** Number of periods in the chart of treatments if there is no chart of symptoms. Otherwise both charts have the same
 *  number. */
const PERIODS = 4;

const decoded = <Item extends { name: string } & Pick<Condition, 'oldNames'>>(item: Item): Item => ({
  ...item,
  name: getDecodedValue(item.name),
  oldNames: item.oldNames?.map((old) => ({ ...old, oldValue: getDecodedValue(old.oldValue) })),
});

/** Charts of one condition. A chart without data is missing. */
export interface ConditionCharts {
  symptoms?: Chart;
  treatments?: Chart;
}

export class ConditionInsightsService {
  currentCondition?: ListedCondition;

  constructor(private readonly services: Pick<Services, 'server'>) {}

  async init(condition: ListedCondition): Promise<ConditionCharts> {
    const { server } = this.services;
    this.currentCondition = condition;
    const [record, [treatment]] = await Promise.all([
      server.condition.getOne(condition._id),
      server.treatment.getWhere({ conditionId: { $objectId: condition._id } }),
    ]);
    const symptoms = symptomsChart({ ...record, symptoms: (record.symptoms ?? []).map(decoded) });
    // Subtracts 1, because each period in the chart of symptoms lies between two labels.
    const periods = symptoms ? symptoms.labels.length - 1 : PERIODS;
    return { symptoms, treatments: treatmentsChart(treatment && withNames(treatment), periods) };
  }
}

const withNames = (treatment: Treatment): Treatment => ({
  ...treatment,
  items: (treatment.items ?? []).map((item) => ({ ...item, name: getDecodedValue(item.name) })),
});
