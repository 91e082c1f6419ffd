import type { DoctorRecord, Share } from '../../doctors';
import type { Services } from '../../shell/services';
import { isOwnDoctors, type NewMessageContext } from './new-message-context';

type Needs = Pick<Services, 'dialogs' | 'doctorService' | 'loadingTool' | 'user'>;

/** Connects the patient, or the family member, with the doctor. The record of the doctors' list stays as it is: it may
 *  belong to somebody else of the family. */
export async function prepareRecipient(context: NewMessageContext, services: Needs): Promise<void> {
  const { otherRecipient } = context;
  if (!otherRecipient || isOwnDoctors(otherRecipient)) return;
  const { dialogs, doctorService, loadingTool, user } = services;
  const childId = context.childId && context.childId !== user.id ? context.childId : undefined;
  const connect = async () => {
    const connected = await doctorService.findConnectedDoctor(otherRecipient.doctorId!, childId);
    if (!connected) {
      context.startPayDoctorWizard = otherRecipient.isPendingPrepayment;
      context.showHelpStep = true;
    }
    const share = connected?.originalShare ?? { ...otherRecipient.originalShare, _id: undefined, childId };
    return doctorService.connectDoctor(withShare(otherRecipient, share), { delayedConnect: true });
  };
  const connection = connect();
  loadingTool.guardSlowRead(connection);
  try {
    context.otherRecipient = await connection;
  } catch (error) {
    void dialogs.showMessage(error);
    throw error;
  }
}

const withShare = (doctor: DoctorRecord, share: Share): DoctorRecord => ({
  ...doctor,
  childId: share.childId,
  shareId: share._id,
  originalShare: share,
  originalDbThread: share,
});
