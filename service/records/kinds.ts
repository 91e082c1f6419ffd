/*
 * Describes the kinds of health records: their parts, their defaults, the collection dates that a
 * record counts for, and what follows from a change. A condition and its treatment are bound by
 * conditionId. A changed condition creates or updates its treatment through a Collection, and a
 * removed one takes its treatment and its history along.
 */
import { Collection } from '../entities/collection';
import { keepTexts } from '../entities/history';
import type { Kind } from '../entities/kind';
import type { Entity, Person } from '../world';
import { treatmentEfficiency } from './efficiency';
import { tellOf } from './events';
import { recordFields as fields, neededFields as needed } from './fields';

const nothing = () => [];

const treatment: Kind = {
  name: 'treatment',
  children: { treatmentItem: 'items' },
  fields,
  needed,
  defaults: {
    treatment: { items: [] },
    treatmentItem: {
      isActive: true,
      type: 1,
      scheduledTimes: [],
      recurrence: { weeklyDays: [] },
      symptoms: [],
      pastTimes: [],
    },
  },
  dates: (record) => [record.isActive ? 'activeTreatments' : 'oldTreatments'],
  tell: { treatment: tellOf, treatmentItem: tellOf },
};

/**
 * Gives undefined while the condition has no treatment yet, which both callers below check.
 */
const treatmentOf = (person: Person, condition: Entity) =>
  person.records(treatment.name).find((record) => record.conditionId === condition._id);

const condition: Kind = {
  name: 'condition',
  children: { symptom: 'symptoms', note: 'notes' },
  fields,
  needed,
  defaults: {
    condition: { isActive: true, severity: 3, symptoms: [], notes: [] },
    symptom: { isActive: true, severity: 3 },
    note: { type: 1 },
  },
  keepOldValues: keepTexts({ name: 'oldNames', severity: 'oldSeverities' }),
  // A condition counts for two dates at once: that of all conditions and that of its present
  // state.
  dates: (record) => ['allConditions', record.isActive ? 'activeConditions' : 'oldConditions'],
  tell: { condition: tellOf, symptom: tellOf },
  changed(person, record, time) {
    const { _id: conditionId, name: conditionName, isActive, dateCreated, dateCompleted } = record;
    const treatments = new Collection(treatment, person);
    const its = treatmentOf(person, record);
    // Only name and state are compared, so a new severity alone leaves the treatment and its
    // dateUpdated as they are.
    if (!its) treatments.add({ conditionId, conditionName, conditionDateCreated: dateCreated, isActive, dateCreated });
    else if (its.conditionName !== conditionName || its.isActive !== isActive)
      treatments.update(its, { conditionName, isActive, dateCompleted, dateUpdated: time });
  },
  removed(person, record) {
    const its = treatmentOf(person, record);
    if (its) new Collection(treatment, person).remove(its);
    const events = person.records('action');
    const others = events.filter(({ details }) => (details as { conditionId?: string }).conditionId !== record._id);
    // Empties and refills the array that person.records handed out; assigning a new array would
    // change only the local variable.
    events.splice(0, events.length, ...others);
  },
};

export const healthRecords: Kind[] = [
  condition,
  treatment,
  { name: 'action', fields, dates: nothing },
  {
    name: 'treatmentEfficiency',
    fields,

    derive: (person) => treatmentEfficiency(person).map((row) => ({ ...row })),
    dates: nothing,
  },
];
