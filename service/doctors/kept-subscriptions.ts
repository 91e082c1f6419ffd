import type { Share } from '../../src/doctors';
import type { Person } from '../world';

type Subscription = Share['currentSubscription'];

const kept = new WeakMap<Person, Map<string, Subscription>>();

const partiesOf = ({ associatedDoctor, childId = '' }: Partial<Share>) => `${associatedDoctor?.doctorId} ${childId}`;

/** Keeps the subscription of a deleted conversation, because the patient has paid for consultations that are still to
 *  come. */
export function keepSubscription(patient: Person, share: Partial<Share>): void {
  if (!share.currentSubscription) return;
  const ofPatient = kept.get(patient) ?? new Map<string, Subscription>();
  kept.set(patient, ofPatient.set(partiesOf(share), share.currentSubscription));
}

/** Returns the kept subscription for a new connection with the same doctor, and forgets it. */
export function takeSubscription(patient: Person, share: Partial<Share>): Subscription {
  const subscription = kept.get(patient)?.get(partiesOf(share));
  kept.get(patient)?.delete(partiesOf(share));
  return subscription;
}
