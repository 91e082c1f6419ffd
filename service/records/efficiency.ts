import type {
  ChangeHistory,
  Condition,
  Symptom,
  Treatment,
  TreatmentEfficiencyRow,
  TreatmentItem,
} from '../../src/records';
import type { Person } from '../world';

type Observed = Pick<Condition | Symptom, 'dateCreated' | 'dateCompleted' | 'severity'> & ChangeHistory;

const DAY = 86_400_000;
/** Lowest and highest efficiency, which the application shows as 0 and as 5. */
const WORST = -22;
const BEST = 29;

/** Returns how severe a symptom or condition was at a certain time, or 0 if it had already ended. */
function severityAt({ severity, oldSeverities = [], dateCompleted }: Observed, time: number): number {
  if (dateCompleted && Date.parse(dateCompleted) <= time) return 0;
  return oldSeverities.find(({ dateChanged }) => Date.parse(dateChanged) > time)?.oldValue ?? severity;
}

/** Returns the efficiency of a treatment. `relief` is the decrease in severity. It counts more if it took fewer
 *  `days`. */
const efficiencyOf = (relief: number, days: number) => Math.min(BEST, Math.max(WORST, relief * (5 + 24 / (30 + days))));

const round = (value: number) => Math.round(value * 100) / 100;

/** Returns false if the treatment had doses and the patient has skipped all of them. */
const wasTaken = ({ pastTimes = [] }: TreatmentItem) =>
  pastTimes.length === 0 || pastTimes.some(({ isSkipped }) => !isSkipped);

function rowOf(condition: Condition, item: TreatmentItem, now: number): TreatmentEfficiencyRow {
  const start = Date.parse(item.dateCreated);
  const end = Math.max(start, Date.parse(item.dateCompleted ?? condition.dateCompleted ?? '') || now);
  const wanted = new Set(item.symptoms?.map(({ symptomId }) => symptomId));
  const symptoms = condition.symptoms.filter(
    ({ _id, dateCreated, dateCompleted }) =>
      wanted.has(_id) && Date.parse(dateCreated) <= end && !(dateCompleted && Date.parse(dateCompleted) <= start),
  );
  // If the treatment is for no particular symptoms, or if none of them existed between `start` and `end`, the severity
  // of the condition itself is measured.
  const observed: Observed[] = symptoms.length > 0 ? symptoms : [condition];
  const changes = observed.map((entry) => {
    const from = Math.max(start, Date.parse(entry.dateCreated));
    return severityAt(entry, end) - severityAt(entry, from);
  });
  const severityDelta = changes.reduce((sum, change) => sum + change, 0) / changes.length;
  const days = (end - start) / DAY;
  return {
    conditionId: condition._id,
    conditionName: condition.name,
    isActive: condition.isActive,
    dateStarted: condition.dateCreated,
    ...(condition.dateCompleted && { dateCompleted: condition.dateCompleted }),
    treatmentItemName: item.name,
    efficiency: round(efficiencyOf(-severityDelta, days)),
    isDirect: symptoms.length > 0,
    days: round(days),
    severityDelta: round(severityDelta),
    symptomNames: (symptoms.length > 0 ? symptoms : condition.symptoms).map(({ name }) => name),
  };
}

/** Returns how well each medicine or other treatment of the patient has worked. */
export function treatmentEfficiency(person: Person, now = Date.now()): TreatmentEfficiencyRow[] {
  const treatments = person.records('treatment') as unknown as Treatment[];
  return (person.records('condition') as unknown as Condition[]).flatMap((condition) => {
    const items = treatments.find(({ conditionId }) => conditionId === condition._id)?.items ?? [];
    return items.filter(wasTaken).map((item) => rowOf(condition, item, now));
  });
}
