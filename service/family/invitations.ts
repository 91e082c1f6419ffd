import type { RelatedProfile, Relationship } from '../../src/profile';
import { inLanguage, type Text, text } from '../demo/texts';
import { Refusal } from '../http/refusal';
import { newId, type Patient, type World } from '../world';
import { profileOf } from './members';

export interface Invitation {
  relationship: Relationship;
  relatedProfileEmail: string;
  /** data that the inviting patient has already entered for the relative */
  precreationData?: object;
}

const KNOWN = text(
  'This person is already invited.',
  'Diese Person ist schon eingeladen.',
  'Този човек вече е поканен.',
);
const OWN = text(
  'This is your own email address.',
  'Das ist Ihre eigene E-Mail-Adresse.',
  'Това е Вашият собствен имейл.',
);
const GONE = text(
  'This invitation does not exist any more.',
  'Diese Einladung gibt es nicht mehr.',
  'Тази покана вече не съществува.',
);

const refuse = (patient: Patient, reason: Text) => new Refusal(400, inLanguage(reason, patient.language));

export const isSame = (address: string, other: string) => address.trim().toLowerCase() === other.trim().toLowerCase();

const findRelative = ({ relatives }: Patient, email: string) =>
  relatives.find(({ invitation }) => isSame(invitation.email, email));

/** Invites a relative and returns the code for the link in the mail. */
export function invite(world: World, patient: Patient, { relationship, relatedProfileEmail }: Invitation): string {
  const email = relatedProfileEmail.trim();
  if (findRelative(patient, email)) throw refuse(patient, KNOWN);
  if (isSame(patient.email, email)) throw refuse(patient, OWN);
  const relative: RelatedProfile = {
    relatedProfileId: newId(),
    firstName: '',
    lastName: '',
    relationship,
    status: 'pending',
    invitation: { email },
  };
  patient.relatives.push(relative);
  const code = newId();
  world.invitations.set(code, { patient, email });
  return code;
}

/** Returns the code of an existing invitation, so that its mail can be sent again. */
export function codeOfInvitation(world: World, patient: Patient, email: string): string {
  const relative = findRelative(patient, email);
  const [code] = [...world.invitations].find(([, sent]) => sent.patient === patient && isSame(sent.email, email)) ?? [];
  if (!relative || !code) throw refuse(patient, GONE);
  return code;
}

/** Returns the relationship from the other side: for a child it is a parent, for a sibling a sibling. */
const oppositeOf = (code: Relationship): Relationship =>
  (code > 10 ? code - 10 : code <= 4 ? code + 10 : code) as Relationship;

/** Adds two patients to each other's families, after one of them has signed in through the other's invitation. */
export function joinFamily(world: World, code: string, newcomer: Patient): void {
  const { patient, email } = world.invitations.get(code) ?? {};
  const relative = patient && findRelative(patient, email!);
  if (!relative || patient === newcomer) return;
  world.invitations.delete(code);
  const namesOf = (person: Patient) => {
    const { firstName, lastName } = profileOf(person) as { firstName?: string; lastName?: string };
    return { relatedProfileId: person.id, firstName: firstName ?? '', lastName: lastName ?? '', status: 'accepted' };
  };
  Object.assign(relative, namesOf(newcomer));
  newcomer.relatives.push({
    ...namesOf(patient),
    relationship: oppositeOf(relative.relationship),
    invitation: { email: patient.email },
  });
}
