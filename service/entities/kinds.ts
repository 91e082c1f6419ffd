import type { Share } from '../../src/doctors';
import { keepSubscription } from '../doctors/kept-subscriptions';
import { isPrepared } from '../doctors/prepared';
import { tellOf } from '../records/events';
import { healthRecords } from '../records/kinds';
import type { Entity, Person } from '../world';
import { accountFields } from './account-fields';
import { Collection, type Parent } from './collection';
import { conversationFields } from './conversation-fields';
import { keepReadings } from './history';
import type { Kind } from './kind';
import { archiveReadings } from './vital-archive';

const nothing = () => [];

const profile: Kind = {
  name: 'profile',
  fields: accountFields,
  children: { labResult: 'labResults' },
  // For a single lab test, the application may send `values` as one object instead of a list.
  accept: { labResult: ({ values, ...fields }) => ({ ...fields, ...(values ? { values: [values].flat() } : {}) }) },
  keepOldValues: keepReadings,
  dates: () => ['profile'],
  changed: archiveReadings,
  tell: { labResult: tellOf },
};

const TAKEN = 7;

/** Marks a subscription as expired if it has ended. This is done whenever the subscription is read, because nothing
 *  happens at the moment when it ends. */
function withPlanState(share: Entity): Entity {
  const plan = share.currentSubscription as Share['currentSubscription'];
  const isOver = plan && Date.parse(plan.expiryDate) < Date.now();
  return isOver ? { ...share, currentSubscription: { ...plan, expired: true } } : share;
}

const share: Kind = {
  name: 'share',
  fields: conversationFields,
  isOfAccount: true,
  isSecured: true,
  derive: (patient) =>
    patient
      .records(share.name)
      .filter((record) => !isPrepared(record))
      .map(withPlanState),
  // After a deletion, the application must read the whole list again. It does so if the service reports a new date for
  // `shares`. If only the date of `sharesLastItem` is new, the application reads just the records that were changed, so
  // it wouldn't notice that one is missing.
  dates: (_record, isRemoved) => [isRemoved ? 'shares' : 'sharesLastItem'],
  refuseDeletion({ _id, isVemoraRequest, associatedDoctor }, patient) {
    const { status } = (associatedDoctor ?? {}) as { status?: number };
    if (!isVemoraRequest || status !== TAKEN) return;
    const isConcluded = patient.records('message').some(({ conclusion, shareId }) => shareId === _id && conclusion);
    return isConcluded ? undefined : { deletionProhibited: true };
  },
  removed: keepSubscription,
};

const message: Kind = {
  name: 'message',
  fields: conversationFields,
  isOfAccount: true,
  isSecured: true,
  dates: nothing,
  // The application doesn't say which messages were seen, so reading a conversation marks its messages as seen.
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
  ...healthRecords,
  profile,
  share,
  message,
  {
    name: 'image',
    fields: accountFields,
    dates: () => ['images'],
    removed(person, { images = [] }) {
      for (const { _id } of images as { _id: string }[]) person.files.delete(_id);
    },
  },
  { name: 'installedProtocol', fields: accountFields, dates: () => ['installedProtocols'] },
  { name: 'vitalArchive', fields: accountFields, dates: nothing },
  { name: 'feedback', fields: accountFields, isOfAccount: true, dates: nothing },
];

/** Returns a person's records of the kind `name`. With `parent`, returns only the records inside that record. */
export function collection(person: Person, name: string, parent?: Parent): Collection {
  const kind = kinds.find((entry) => entry.name === name);
  if (!kind) throw new Error(`There are no records of the kind "${name}".`);
  return new Collection(kind, person, parent);
}
