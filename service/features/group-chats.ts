/*
 * Handles muting and joining of group chats, and turns codes and appointment ids into shares, the
 * records behind conversations. Both code routes reply with only a `shareId`: one lets the patient
 * join a group, the other connects the patient with a doctor from the directory.
 */
import { directory } from '../demo/directory';
import { joinGroup } from '../demo/group';
import { inLanguage, text } from '../demo/texts';
import { connect, connectionsOf } from '../doctors/connections';
import { languageOf } from '../http/languages';
import { Refusal } from '../http/refusal';
import { Conversation } from '../messages/conversation';
import type { Feature } from '.';

const UNKNOWN = text(
  'There is no group with this code. Please ask for a new invitation.',
  'Es gibt keine Gruppe mit diesem Code. Bitten Sie um eine neue Einladung.',
  'Няма група с този код. Моля, поискайте нова покана.',
);

/** Routes for group chats, and for links that open a conversation. */
export const groupChats: Feature = (app) => {
  app.post<{ Body: { threadId: string; isMuted: boolean } }>('/api/v1/groupChat/toggleMute', ({ body, patient }) => {
    const conversation = Conversation.find(patient, body.threadId);
    const { groupChat } = conversation.share;
    // The copy replaces `isMutedChat` alone, so the group's other fields survive. A share without
    // a group gets no new `groupChat` object.
    return conversation.changeShare({ groupChat: groupChat && { ...groupChat, isMutedChat: body.isMuted } });
  });

  app.post<{ Body: { code: string } }>('/api/v1/groupChat/joinGroup', (request, reply) => {
    const share = joinGroup(request.patient, request.body.code);
    if (share) return { shareId: share._id };
    return reply.code(404).send({ errorMessage: inLanguage(UNKNOWN, languageOf(request)) });
  });

  app.post<{ Body: { code: string } }>('/api/v1/codeConnectDoctor', ({ body, patient }) => {
    // Codes are trimmed and put in upper case before the lookup, so " ab12 " is searched as
    // "AB12".
    const doctor = directory.get(body.code.trim().toUpperCase());
    if (!doctor) throw new Refusal(404, 'There is no such doctor.');
    return { shareId: connect(patient, { associatedDoctor: { doctorId: doctor.doctorId } })._id };
  });

  app.get<{ Params: { id: string } }>('/api/v1/getShareByOrdavioAppointmentId/:id', ({ params, patient }) => {
    const isBooked = ({ od_id }: { od_id: string }) => od_id === params.id;
    // Without a match the body is the text `null`, which a page can parse as JSON. Fastify would
    // send a bare `null` as an empty body.
    return JSON.stringify(connectionsOf(patient).find((share) => share.ordavioAppointments?.some(isBooked)) ?? null);
  });
};
