import type { Severity } from '../../src/records';
import { collection } from '../entities/kinds';
import { date, demand, filledText, flag, kept, listOf, record, text, whole } from '../http/shape';
import type { Feature } from '.';

interface NewCondition {
  name: string;
  severity: Severity;
  startDate: string;
  symptoms: { name: string }[];
  treatments: { name: string }[];
}

const named = listOf(record({ name: filledText, isActive: flag }, ['name']));
const newCondition = record(
  // The application sends `notes` as an empty list, or not at all. `kept` refuses every entry in the list, because
  // notes are added later, by separate requests.
  { name: text, severity: whole(1, 5), startDate: date, symptoms: named, treatments: named, notes: listOf(kept) },
  ['name', 'severity', 'startDate', 'symptoms', 'treatments'],
);

export const conditions: Feature = (app) => {
  /** Adds a condition with its symptoms and treatments. All of them get the start date of the condition. */
  app.post<{ Body: NewCondition }>('/api/v1/createFullCondition', ({ body, person }) => {
    demand(newCondition, body, 'createFullCondition');
    const { name, severity, startDate: dateCreated, symptoms, treatments } = body;
    const condition = collection(person, 'condition').add({ name, severity, dateCreated });
    const its = collection(person, 'condition', { record: condition, service: 'symptom' });
    for (const symptom of symptoms) its.add({ name: symptom.name, dateCreated });
    const treatment = person.records('treatment').find(({ conditionId }) => conditionId === condition._id)!;
    const items = collection(person, 'treatment', { record: treatment, service: 'treatmentItem' });
    for (const item of treatments) items.add({ name: item.name, dateCreated });
    return { condition, treatment };
  });
};
