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
      const showMessage = async () => {
        isTold = true;
      };
      const family = new FamilyService({ ...services, dialogs: { showMessage } } as object as Services);
      await family._saveRelatedProfile({ birthDate: null, relatedProfileEmail, relationship: relationship as never });
      const stored = service.invitations.find(({ invitation }) => invitation.email === relatedProfileEmail)!;
      // Returns the relationship that the user believes to be stored. An earlier attempt may have stored the
      // invitation, although it seemed to fail. The invitation then keeps the relationship of that attempt, and a
      // message tells the user so. Without that message, the user expects the new relationship.
      return [relatedProfileEmail, isTold ? stored.relationship : relationship].join();
    };
  },
};
