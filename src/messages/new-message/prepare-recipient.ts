import { DataVisibility, type DoctorRecord, type Share } from '../../doctors';
import type { Services } from '../../shell/services';
import { isOwnDoctors, type NewMessageContext } from './new-message-context';

type Needs = Pick<Services, 'doctorService' | 'loadingTool' | 'user'>;

/** Connects the patient or family member with the doctor. */
export async function prepareRecipient(context: NewMessageContext, services: Needs): Promise<void> {
  const { otherRecipient } = context;
  if (!otherRecipient || isOwnDoctors(otherRecipient)) return;
  const { doctorService, loadingTool, user } = services;
  const childId = context.childId && context.childId !== user.id ? context.childId : undefined;
  const connect = async () => {
    const { madeConnections = [] } = context;
    // If `findConnectedDoctor` doesn't find the doctor, `otherRecipient` itself is used, provided that it already has a
    // connection (`shareId`) for the person whom the message is about. The doctor can be missing in the list because
    // the list couldn't be loaded, or because the patient hasn't written to this doctor yet.
    const own =
      otherRecipient.shareId && (otherRecipient.childId || undefined) === childId ? otherRecipient : undefined;
    const known = (await doctorService.findConnectedDoctor(otherRecipient.doctorId!, childId)) ?? own;
    const doctor = known ?? doctorService.prepareDoctorDetails(newConnection(otherRecipient, childId))!;
    const connected = await doctorService.connectDoctor(doctor, { delayedConnect: true });
    // If the list of doctors can't be loaded, `lastMessageDate` still shows that a conversation exists.
    const isKnown = Boolean(known ?? connected.originalShare.associatedDoctor?.lastMessageDate);
    // Treats the doctor as new even if the patient goes back and chooses the same doctor a second time.
    context.isNewConnection = !isKnown || madeConnections.includes(connected.shareId!);
    if (context.isNewConnection) {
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

function newConnection({ originalShare }: DoctorRecord, childId?: string): Share {
  const { _id, associatedDoctor = {} } = originalShare;
  if (!_id) return { ...originalShare, childId };
  // Leaves out private data, because `originalShare` is another family member's connection with the doctor.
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
