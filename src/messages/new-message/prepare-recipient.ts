import { DataVisibility, type DoctorRecord, type Share } from '../../doctors';
import type { Services } from '../../shell/services';
import { isOwnDoctors, type NewMessageContext } from './new-message-context';

type Needs = Pick<Services, 'doctorService' | 'loadingTool' | 'user'>;

/** Connects the patient or family member with the doctor, and stores the result in `context`. The doctor's record in
 *  the list isn't changed, because it may belong to another family member. */
export async function prepareRecipient(context: NewMessageContext, services: Needs): Promise<void> {
  const { otherRecipient } = context;
  if (!otherRecipient || isOwnDoctors(otherRecipient)) return;
  const { doctorService, loadingTool, user } = services;
  const childId = context.childId && context.childId !== user.id ? context.childId : undefined;
  const connect = async () => {
    const { madeConnections = [] } = context;
    // If the list of doctors can't be loaded, `findConnectedDoctor` finds nothing. Two other signs then show that the
    // patient or family member was already connected with the doctor: `otherRecipient` has a `shareId` and the same
    // `childId`, or the service's reply contains a `lastMessageDate`.
    const own =
      otherRecipient.shareId && (otherRecipient.childId || undefined) === childId ? otherRecipient : undefined;
    const known = (await doctorService.findConnectedDoctor(otherRecipient.doctorId!, childId)) ?? own;
    const doctor = known ?? doctorService.prepareDoctorDetails(newConnection(otherRecipient, childId))!;
    const connected = await doctorService.connectDoctor(doctor, { delayedConnect: true });
    const isKnown = Boolean(known ?? connected.originalShare.associatedDoctor?.lastMessageDate);
    // A connection that was created in these steps still counts as new after the patient has gone back.
    context.isNewConnection = !isKnown || madeConnections.includes(connected.shareId!);
    if (context.isNewConnection) {
      // Only the service's reply shows whether the doctor must be paid: a patient who has deleted the conversation may
      // still have a subscription.
      context.startPayDoctorWizard = connected.isPendingPrepayment;
      context.showHelpStep = true;
    }
    if (!isKnown) context.madeConnections = [...madeConnections, connected.shareId!];
    return connected;
  };
  const connection = connect();
  loadingTool.guardSlowRead(connection);
  context.otherRecipient = await connection;
}

/** Returns a new connection with the doctor. If `originalShare` has an `_id`, it is the connection of another family
 *  member. Only the doctor's own data is then copied, and not that member's payments, appointments and messages. */
function newConnection({ originalShare }: DoctorRecord, childId?: string): Share {
  const { _id, associatedDoctor = {} } = originalShare;
  if (!_id) return { ...originalShare, childId };
  const { lastMessageDate, lastMessageText, message, name, status, unreadMessages, ...doctor } = associatedDoctor;
  return {
    childId,
    visible: true,
    profileVisible: true,
    dataVisibilityType: DataVisibility.All,
    startDate: null,
    endDate: null,
    associatedDoctor: { ...doctor, dateCreated: new Date().toISOString() },
  };
}
