import type { RelatedProfile, Relationship } from '../../src/profile';
import { inLanguage, type Text, text } from '../demo/texts';
import { addMember, editMember, type MemberFields, profileOf, removeMember } from '../family/members';
import { Refusal } from '../http/refusal';
import { newId, type Patient } from '../world';
import type { Feature } from '.';

interface Invitation {
  relationship: Relationship;
  relatedProfileEmail: string;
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

const isSame = (address: string, other: string) => address.trim().toLowerCase() === other.trim().toLowerCase();

function invite(patient: Patient, { relationship, relatedProfileEmail: email }: Invitation): void {
  if (patient.relatives.some(({ invitation }) => isSame(invitation.email, email))) throw refuse(patient, KNOWN);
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
}

/** People inside the patient's account, and invited ones with their own. */
export const family: Feature = (app) => {
  app.get('/api/v1/getFamilyMembers', ({ patient }) => ({
    subAccounts: profileOf(patient).familyMembers,
    individualAccounts: patient.relatives,
  }));

  app.post<{ Body: MemberFields }>('/api/v1/addFamilyMember', ({ body, patient }) => {
    addMember(patient, body);
    return { profile: profileOf(patient) };
  });

  // Also comes from the member's own records: the one who is shown is answered.
  app.post<{ Body: MemberFields & { _id: string } }>('/api/v1/editFamilyMember', ({ body, patient, person }) => {
    editMember(patient, body._id, body);
    return { profile: profileOf(person) };
  });

  app.post<{ Body: { _id: string } }>('/api/v1/removeFamilyMember', ({ body, patient }) => {
    removeMember(patient, body._id);
    return { profile: profileOf(patient) };
  });

  app.post<{ Body: Invitation }>('/api/v1/addRelatedProfile', ({ body, patient }) => {
    invite(patient, body);
    return { profile: profileOf(patient) };
  });

  app.post<{ Body: { profile: { userId: string; email: string } } }>(
    '/api/v1/removeRelatedProfile',
    ({ body, patient }) => {
      const { userId, email } = body.profile;
      patient.relatives = patient.relatives.filter(
        ({ relatedProfileId, invitation }) => relatedProfileId !== userId && !isSame(invitation.email, email),
      );
      return { profile: profileOf(patient) };
    },
  );

  app.post<{ Body: { email: string } }>('/api/v1/sendInvitationEmail', ({ body, patient }) => {
    if (!patient.relatives.some(({ invitation }) => isSame(invitation.email, body.email))) throw refuse(patient, GONE);
    return {};
  });
};
