import type { Share } from '../../src/doctors';
import type { Entity, Person } from '../world';
import { Collection, type Parent } from './collection';
import { pressureHistory, textHistory, vitalHistory } from './history';
import type { Kind } from './kind';

const nothing = () => [];
const histories = [textHistory('name', 'oldNames'), textHistory('severity', 'oldSeverities')];

const treatment: Kind = {
  name: 'treatment',
  children: { treatmentItem: 'items' },
  // The application only sends fields that it has seen, so a new item has them all.
  defaults: {
    treatmentItem: { type: 1, scheduledTimes: [], recurrence: { weeklyDays: [] }, symptoms: [], pastTimes: [] },
  },
  dates: (record) => [record.isActive ? 'activeTreatments' : 'oldTreatments'],
};

const treatmentOf = (person: Person, condition: Entity) =>
  person.records(treatment.name).find((record) => record.conditionId === condition._id);

const condition: Kind = {
  name: 'condition',
  children: { symptom: 'symptoms', note: 'notes' },
  defaults: { symptom: { isActive: true, severity: 3 } },
  histories,
  dates: (record) => ['allConditions', record.isActive ? 'activeConditions' : 'oldConditions'],
  changed(person, record, time) {
    const { name: conditionName, isActive, dateCompleted } = record;
    const its = treatmentOf(person, record);
    if (!its || (its.conditionName === conditionName && its.isActive === isActive)) return;
    new Collection(treatment, person).update(its, { conditionName, isActive, dateCompleted, dateUpdated: time });
  },
  removed(person, record) {
    const its = treatmentOf(person, record);
    if (its) new Collection(treatment, person).remove(its);
  },
};

const profile: Kind = {
  name: 'profile',
  children: { labResult: 'labResults' },
  // A changed single test comes with its one value in place of the list.
  accept: { labResult: ({ values, ...fields }) => ({ ...fields, ...(values ? { values: [values].flat() } : {}) }) },
  histories: [
    vitalHistory('weight', 'oldWeights'),
    vitalHistory('bodyTemperature', 'oldBodyTemperatures'),
    vitalHistory('pulseRate', 'oldPulseRates'),
    vitalHistory('respiratoryRate', 'oldRespiratoryRates'),
    vitalHistory('bloodGlucose', 'oldBloodGlucoses'),
    pressureHistory,
  ],
  dates: () => ['profile'],
};

const TAKEN = 7;

const share: Kind = {
  name: 'share',
  isOfAccount: true,
  isSecured: true,
  // A changed connection is read by itself; only a lost one makes the application read the whole list.
  dates: (_record, isRemoved) => [isRemoved ? 'shares' : 'sharesLastItem'],
  refuseDeletion({ isVemoraRequest, isConcluded, associatedDoctor }) {
    const { status } = (associatedDoctor ?? {}) as { status?: number };
    return isVemoraRequest && !isConcluded && status === TAKEN ? { deletionProhibited: true } : undefined;
  },
};

const message: Kind = {
  name: 'message',
  isOfAccount: true,
  isSecured: true,
  dates: nothing,
  // The application never says what was seen: whoever reads a conversation has seen it.
  searched(patient, { shareId }) {
    const conversation = patient.records(share.name).find(({ _id }) => _id === shareId);
    const { associatedDoctor } = (conversation ?? {}) as Share;
    if (associatedDoctor?.unreadMessages)
      new Collection(share, patient).update(conversation!, {
        associatedDoctor: { ...associatedDoctor, unreadMessages: 0 },
      });
  },
};

export const kinds: Kind[] = [
  condition,
  treatment,
  profile,
  share,
  message,
  {
    name: 'image',
    dates: () => ['images'],
    removed(person, { images = [] }) {
      for (const { _id } of images as { _id: string }[]) person.files.delete(_id);
    },
  },
  { name: 'installedProtocol', dates: () => ['installedProtocols'] },
  { name: 'action', dates: nothing },
  { name: 'treatmentEfficiency', dates: nothing },
  { name: 'vitalArchive', dates: nothing },
  { name: 'feedback', isOfAccount: true, dates: nothing },
];

/** The collection of a person by the name of its kind, or the one inside a record of it. */
export function collection(person: Person, name: string, parent?: Parent): Collection {
  const kind = kinds.find((entry) => entry.name === name);
  if (!kind) throw new Error(`There are no records of the kind "${name}".`);
  return new Collection(kind, person, parent);
}
