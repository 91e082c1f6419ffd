import { codeOfInvitation, type Invitation, invite, isSame } from '../family/invitations';
import { addMember, editMember, type MemberFields, profileOf, removeMember } from '../family/members';
import { siteAddress } from '../http/site-address';
import type { Feature } from '.';

/** Prints the link of an invitation to the console, because no mails are sent. */
function tell(site: string, email: string, code: string, precreationData: object = {}): void {
  const query = new URLSearchParams({
    noredirect: 'true',
    familyInvitationCode: code,
    precreationData: JSON.stringify(precreationData),
  });
  console.log(`Invitation for ${email}: open ${site}/m-login/?${query}`);
}

/** Routes for family members inside the patient's account, and for invited relatives with an account of their own. */
export const family: Feature = (app, world) => {
  app.get('/api/v1/getFamilyMembers', ({ patient }) => ({
    subAccounts: profileOf(patient).familyMembers,
    individualAccounts: patient.relatives,
  }));

  app.post<{ Body: MemberFields }>('/api/v1/addFamilyMember', ({ body, patient }) => {
    addMember(patient, body);
    return { profile: profileOf(patient) };
  });

  // Returns the profile of the person whom the application shows. This needn't be the account holder, because a family
  // member's own record can be open.
  app.post<{ Body: MemberFields & { _id: string } }>('/api/v1/editFamilyMember', ({ body, patient, person }) => {
    editMember(patient, body._id, body);
    return { profile: profileOf(person) };
  });

  app.post<{ Body: { _id: string } }>('/api/v1/removeFamilyMember', ({ body, patient }) => {
    removeMember(patient, body._id);
    return { profile: profileOf(patient) };
  });

  app.post<{ Body: Invitation }>('/api/v1/addRelatedProfile', (request) => {
    const { body, patient } = request;
    tell(siteAddress(request), body.relatedProfileEmail, invite(world, patient, body), body.precreationData);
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

  app.post<{ Body: { email: string } }>('/api/v1/sendInvitationEmail', (request) => {
    const { body, patient } = request;
    tell(siteAddress(request), body.email, codeOfInvitation(world, patient, body.email));
    return {};
  });
};
