import { DataVisibility, type DoctorRecord, type Share } from '../../doctors';
import type { Services } from '../../shell/services';
import { isOwnDoctors, type NewMessageContext } from './new-message-context';

type Needs = Pick<Services, 'doctorService' | 'loadingTool' | 'user'>;

/** Connects the patient, or the family member, with the doctor. The record of the doctors' list stays as it is: it may
 *  belong to somebody else of the family. */
export async function prepareRecipient(context: NewMessageContext, services: Needs): Promise<void> {
  const { otherRecipient } = context;
  if (!otherRecipient || isOwnDoctors(otherRecipient)) return;
  const { doctorService, loadingTool, user } = services;
  const childId = context.childId && context.childId !== user.id ? context.childId : undefined;
  const connect = async () => {
    const { madeConnections = [] } = context;
    // Fallbacks for a list of doctors that can't be read: the record, and below the messages of the connection, tell that the
    // patient knows the doctor.
    const own =
      otherRecipient.shareId && (otherRecipient.childId || undefined) === childId ? otherRecipient : undefined;
    const known = (await doctorService.findConnectedDoctor(otherRecipient.doctorId!, childId)) ?? own;
    const doctor = known ?? doctorService.prepareDoctorDetails(newConnection(otherRecipient, childId))!;
    const connected = await doctorService.connectDoctor(doctor, { delayedConnect: true });
    const isKnown = Boolean(known ?? connected.originalShare.associatedDoctor?.lastMessageDate);
    // Whoever has gone back since is as new to the doctor as before.
    context.isNewConnection = !isKnown || madeConnections.includes(connected.shareId!);
    if (context.isNewConnection) {
      // Whoever deleted the conversation may still have a subscription: only the service knows.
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

/** What somebody else of the family has paid, booked and written with the doctor stays theirs. */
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
