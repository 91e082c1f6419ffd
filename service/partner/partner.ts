import { newId, type Patient, type World } from '../world';

/** Doctor whom demo patients already know. At first, this is their only favourite doctor. */
const FAMILIAR_DOCTOR = '5f0000000000000000000001';

/** Path of this service that signs the patient in at the partner. Callers append the path of the partner's page to
 *  open. */
export const SIGN_IN_PATH = '/ordavio';

/** State of the booking partner: sessions and favourite doctors. An appointment is stored in the patient's `Connection`
 *  with the doctor. */
export class Partner {
  /** port of the partner's site; the application's settings contain an address with this port */
  port = 0;
  readonly #keys = new Map<string, Patient>();
  readonly #sessions = new Map<string, Patient>();
  readonly #favorites = new WeakMap<Patient, Set<string>>();

  /** Returns a key that signs the patient in at the partner once. */
  keyFor(patient: Patient): string {
    const key = newId();
    this.#keys.set(key, patient);
    return key;
  }

  /** Returns the token of a new session, or `undefined` if the key is unknown or was used before. */
  signIn(key: string): string | undefined {
    const patient = this.#keys.get(key);
    if (!patient) return;
    this.#keys.delete(key);
    const session = newId();
    this.#sessions.set(session, patient);
    return session;
  }

  signOut(session = ''): void {
    this.#sessions.delete(session);
  }

  /** Returns the ids of the patient's favourite doctors. */
  favoritesOf(patient: Patient): Set<string> {
    const favorites = this.#favorites.get(patient) ?? new Set([FAMILIAR_DOCTOR]);
    this.#favorites.set(patient, favorites);
    return favorites;
  }

  patientOf(session = ''): Patient | undefined {
    return this.#sessions.get(session);
  }
}

const known = new WeakMap<World, Partner>();

export function partnerOf(world: World): Partner {
  const partner = known.get(world) ?? new Partner();
  known.set(world, partner);
  return partner;
}
