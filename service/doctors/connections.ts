import type { AssociatedDoctor, DirectoryDoctor, Share } from '../../src/doctors';
import { associatedDoctor, directory } from '../demo/directory';
import type { Fields } from '../entities/fields';
import { collection } from '../entities/kinds';
import { memberOf } from '../family/member-of';
import { changeTime, type Entity, newId, type Patient } from '../world';
import { takeSubscription } from './kept-subscriptions';
import { begin, isPrepared, prepare } from './prepared';

const WAITING = 1;
const ACCEPTED = 2;

export type Connection = Entity & Share;

export const connectionsOf = (patient: Patient) => patient.records('share') as Connection[];

/** Returns the connection of a family member with a doctor or, without `childId`, that of the account holder. */
export const connectionWith = (patient: Patient, doctorId: unknown, childId?: string): Connection | undefined =>
  connectionsOf(patient).find(
    (share) =>
      !share.isGroupChat &&
      // A question to the service is stored like a connection with the doctor who answers it. It isn't returned here.
      // Otherwise, a link to this doctor would open that question instead of the doctor's page.
      !share.isVemoraRequest &&
      share.associatedDoctor?.doctorId === doctorId &&
      (share.childId ?? '') === (childId ?? ''),
  );

/** Replaces the doctor's data in a request by those in the directory, because the application's data may be old. */
function doctorOf(sent: AssociatedDoctor = {}): AssociatedDoctor {
  const known = [...directory.values()].find(({ doctorId }) => doctorId === sent.doctorId);
  return { ...sent, ...(known && associatedDoctor(known)) };
}

/** Adds a connection for the family member `childId` or, by default, for the account holder. */
export function addConnection(patient: Patient, { childId, ...fields }: Partial<Share>): Connection {
  const member = childId && childId !== patient.id ? memberOf(patient, childId) : undefined;
  const [profile] = (member ?? patient).records('profile');
  return collection(patient, 'share').add({
    shortId: newId().slice(-8),
    ...(member && { childId }),
    firstName: profile?.firstName,
    lastName: profile?.lastName,
    language: patient.language,
    visible: true,
    profileVisible: true,
    dataVisibilityType: 1,
    startDate: null,
    endDate: null,
    payments: [],
    ...fields,
  }) as Connection;
}

/** Fields that define what a doctor can see. */
const CHOICES = ['visible', 'profileVisible', 'dataVisibilityType', 'startDate', 'endDate'];

/** Connects the patient or a family member with a doctor, or updates their existing connection. */
export function connect(patient: Patient, { _id, delayedConnect, ...fields }: Fields): Connection {
  const { childId, associatedDoctor: sent } = fields as Partial<Share>;
  const known =
    connectionsOf(patient).find((share) => share._id === _id) ?? connectionWith(patient, sent?.doctorId, childId);
  const time = changeTime();
  const doctor = doctorOf(sent);
  // Doctors who were paid in advance needn't approve the connection.
  const mustAgree = doctor.doctorConnectApproval && !fields.doctorPrepayment;
  const before = known?.associatedDoctor;
  const status = mustAgree ? WAITING : ACCEPTED;
  const connected: AssociatedDoctor = {
    ...doctor,
    ...before,
    status,
    dateCreated: before?.dateCreated ?? time,
    dateStatusUpdated: before?.status === status ? before.dateStatusUpdated : time,
  };
  const shares = collection(patient, 'share');
  const change: Fields = { ...fields, associatedDoctor: connected };
  if (known) {
    if (!delayedConnect) begin(known);
    // If the doctor is already connected, the request doesn't change what the doctor can see. The patient may have
    // restricted this on another device, and the request may still contain the old choices.
    for (const choice of isPrepared(known) ? [] : CHOICES) delete change[choice];
    return shares.update(known, change) as Connection;
  }
  const currentSubscription = takeSubscription(patient, change);
  const added = addConnection(patient, { ...change, ...(currentSubscription && { currentSubscription }) });
  // Stays hidden until the patient's first message or payment.
  if (delayedConnect) prepare(added);
  return added;
}

/** Returns the doctors of a clinic who offer `protocol` or, if `protocol` is empty, all doctors of the clinic. */
export const doctorsOf = (patient: Patient, hospitalId: string, protocol: string, childId?: string) =>
  [...directory.values()]
    .filter(({ parentHospitalId, protocols }) => {
      return parentHospitalId === hospitalId && (!protocol || protocols?.includes(protocol));
    })
    .map((doctor): DirectoryDoctor | Connection => connectionWith(patient, doctor.doctorId, childId) ?? doctor);
