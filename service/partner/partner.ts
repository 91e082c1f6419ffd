import { newId, type Patient, type World } from '../world';

/** whom the demo's patients know already */
const FAMILIAR_DOCTOR = '5f0000000000000000000001';

/** Path of the service that signs its patients in at the partner. The path of the partner's page follows it. */
export const SIGN_IN_PATH = '/ordavio';

/** What the booking partner keeps: who is signed in there. What is booked stands in the patients' connections. */
export class Partner {
  /** where its pages are; the application learns it from its settings */
  port = 0;
  readonly #keys = new Map<string, Patient>();
  readonly #sessions = new Map<string, Patient>();
  readonly #favorites = new WeakMap<Patient, Set<string>>();

  /** A key that signs the patient in once. */
  keyFor(patient: Patient): string {
    const key = newId();
    this.#keys.set(key, patient);
    return key;
  }

  /** Answers the token of a session, or nothing for a key that was used before. */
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

  /** ids of the specialists whom the patient has marked */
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
