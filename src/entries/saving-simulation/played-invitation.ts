import { FamilyService } from '../../profile/family/family-service';
import type { Services } from '../../shell/services';
import type { Kind } from './played-page';

/** Simulates invitations to the family. */
export const playedInvitation: Kind = {
  name: 'invitation',
  stored: ({ invitations }) =>
    invitations.map(({ invitation, relationship }) => [invitation.email, relationship].join()),
  begin({ service, services }, number) {
    const relatedProfileEmail = `nina${number}@example.com`;
    return async (relationship) => {
      let isTold = false;
      // This message appears if an earlier attempt has stored the invitation with another relationship, although the
      // attempt seemed to fail. The service keeps that relationship.
      const showMessage = async () => {
        isTold = true;
      };
      const family = new FamilyService({ ...services, dialogs: { showMessage } } as object as Services);
      await family._saveRelatedProfile({ birthDate: null, relatedProfileEmail, relationship: relationship as never });
      const stored = service.invitations.find(({ invitation }) => invitation.email === relatedProfileEmail)!;
      // Returns the relationship that the user believes to be stored. After the message, this is the one that the
      // service has. Otherwise, it is the one that was entered last.
      return [relatedProfileEmail, isTold ? stored.relationship : relationship].join();
    };
  },
};
