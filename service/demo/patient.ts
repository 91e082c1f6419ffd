import { randomBytes } from 'node:crypto';
import { newSettings, saveEssentials } from '../accounts';
import { newKeyPair } from '../keys';
import { Patient, type World } from '../world';
import { addConnections } from './connections';
import { addDocuments } from './documents';
import { addFamily } from './family';
import { martha } from './illnesses/martha';
import { giveIllnesses } from './illnesses/write';
import { addProfile } from './profile';
import { addProtocols } from './protocols';
import { ownVoucher } from './vouchers';

/** Both keys of a patient, the private and the public one, in the form in which the patient's device stores them. */
export interface SecurityRecord {
  id: string;
  vemoraUserId: string;
  privateKey: string;
  publicKey: string;
}

interface DemoPatient {
  patient: Patient;
  password: string;
  securityKey: SecurityRecord;
}

export const newcomer = { firstName: 'Nora', lastName: 'Lind' };
const PASSWORD = 'Good-Health-1';

/** Adds the patient Martha Jensen, 58, with her family, her doctors and the records of some years. */
export function addDemoPatient(world: World, language = 'en', email = newAddress('martha')): DemoPatient {
  const patient = new Patient(email);
  patient.language = language;
  patient.customData = newSettings();
  const profile = addProfile(patient);
  const child = addFamily(patient);
  patient.customData.profileName = `${profile.firstName} ${profile.lastName}`;
  patient.customData.patientVoucher = ownVoucher();
  giveIllnesses(patient, martha, language);
  addDocuments(patient);
  addConnections(patient, child);
  addProtocols(patient);
  return giveWayIn(world, patient);
}

/** Adds the patient Nora Lind, who has just created her account and has no records or family. */
export function addNewcomer(world: World, language = 'en'): DemoPatient {
  const patient = new Patient(newAddress('nora'));
  patient.language = language;
  patient.customData = newSettings();
  saveEssentials(patient, newcomer);
  return giveWayIn(world, patient);
}

function giveWayIn(world: World, patient: Patient): DemoPatient {
  const { email } = patient;
  const keys = { vemoraUserId: patient.id, ...newKeyPair() };
  patient.publicKey = keys.publicKey;
  world.add(patient);
  const { identity } = world;
  patient.subject = identity.createUser({ email, password: PASSWORD }).sub;
  identity.confirm(email);
  identity.saveKey(email, keys);
  return { patient, password: PASSWORD, securityKey: { id: identity.identityOf(patient.subject), ...keys } };
}

/** Turns a demo patient into somebody whose profile was created by a clinic, and who hasn't registered yet. For this,
 *  the account is removed and the profile stays. */
export function awaitOwner(world: World, patient: Patient): void {
  world.identity.removeUser(patient.email);
  Object.assign(patient, { isWaiting: true, publicKey: undefined, termsAccepted: false });
}

const newAddress = (name: string) => `${name}.${randomBytes(4).toString('hex')}@example.com`;
