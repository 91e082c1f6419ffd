import type { HistoryAction } from '../../src/records';
import type { Change } from '../entities/kind';
import { changeTime, newId, type Person } from '../world';

type Details = HistoryAction['details'];
type Step = 'added' | 'renamed' | 'severity' | 'completed' | 'taken' | 'skipped';

/** Types of events in the history, by kind of record and change. Changes without a type aren't recorded. */
const types: Record<string, Partial<Record<Step, number>>> = {
  condition: { added: 10, renamed: 20, severity: 30, completed: 40 },
  symptom: { added: 50, renamed: 60, severity: 70, completed: 80 },
  treatment: { added: 90, completed: 100 },
  treatmentItem: { added: 110, taken: 120, skipped: 130, completed: 140 },
  labResult: { added: 220 },
};

/** Returns a step for each dose that the patient has newly marked as taken or skipped. A dose whose time has changed
 *  adds no step. */
function newAnswers({ record, before }: Change): Step[] {
  const count = (list: unknown, skipped: boolean) =>
    ((list ?? []) as { isSkipped: boolean }[]).filter(({ isSkipped }) => isSkipped === skipped).length;
  return [false, true].flatMap((isSkipped) => {
    const more = count(record.pastTimes, isSkipped) - count(before?.pastTimes, isSkipped);
    return Array<Step>(Math.max(0, more)).fill(isSkipped ? 'skipped' : 'taken');
  });
}

/** Returns the steps that a change consists of, such as "renamed" and "completed", each with its own details. */
function stepsOf(change: Change): [Step, Details?][] {
  const { service, record, before } = change;
  const { name, severity, isActive } = record as {
    name?: string;
    severity?: Details['newSeverity'];
    isActive?: boolean;
  };
  const steps: [Step, Details?][] = [];
  if (!before) steps.push(['added', severity && { [`${service}Severity`]: severity }]);
  else {
    if (before.name !== name) steps.push(['renamed', { oldName: before.name as string, newName: name }]);
    if (before.severity !== severity)
      steps.push(['severity', { oldSeverity: before.severity as Details['oldSeverity'], newSeverity: severity }]);
  }
  steps.push(...newAnswers(change).map((step): [Step] => [step]));
  if (isActive === false && before?.isActive !== false) steps.push(['completed']);
  return steps;
}

/** Returns the events that a change adds to the person's history. */
export function eventsOf(change: Change): Pick<HistoryAction, 'type' | 'details'>[] {
  const { service, owner, record } = change;
  const { conditionId = owner._id } = owner as { conditionId?: string };
  const about: Details =
    service === 'treatment' ? { conditionName: String(record.conditionName) } : { [`${service}Name`]: record.name };
  return stepsOf(change).flatMap(([step, details]) => {
    const type = types[service]?.[step];
    return type ? { type, details: { ...(service !== 'labResult' && { conditionId }), ...about, ...details } } : [];
  });
}

/** Writes a change into the person's history. */
export function tellOf(person: Person, change: Change): void {
  for (const event of eventsOf(change)) {
    // Uses the service's time, because the device's clock may be wrong. Each time is later than the one before, so
    // events stay in order.
    const date = changeTime();
    person.records('action').push({ _id: newId(), dateCreated: date, dateUpdated: date, date, ...event });
  }
}
