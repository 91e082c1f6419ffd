import type { FastifyInstance } from 'fastify';
import type { Database } from '../database';
import { type Value, withLists } from '../database/value-tree';
import { CallRoom } from './call-room';

interface RequestRecord {
  sender: string;
  message: { request: string; requestId: string; callbackRef: string; payload?: never };
}

const isRequest = (value: unknown): value is RequestRecord =>
  Boolean((value as Partial<RequestRecord> | null)?.message?.request);

/** Time in milliseconds after which a silent participant is removed. Pages send a sign of life every few seconds. */
const SILENCE = 15_000;

/** Stands in for the media server of group calls. Requests and replies are records in the database of calls. */
export function mediaServer(app: FastifyInstance, database: Database): void {
  const rooms = new Map<string, CallRoom>();
  let written = 0;
  const write = (place: string, record: object) =>
    // Creates keys that sort by time, like those of the hosted database.
    database.set(`${place}/-${String(Date.now()).padStart(15, '0')}${String(++written).padStart(9, '0')}`, record);

  const roomOf = (callId: string): CallRoom => {
    const room =
      rooms.get(callId) ??
      new CallRoom(({ callbackRef }, { id: producerId, kind, participantId }) => {
        const message = { participantId, producerId, kind };
        write(callbackRef, { sender: 'media-server', event: 'newProducer', message });
      });
    rooms.set(callId, room);
    return room;
  };

  const answer = async (callId: string, { message, sender }: RequestRecord) => {
    const { callbackRef, payload, request, requestId } = message;
    // Replies are written into the same call only. Otherwise a page could write into the calls of others.
    if (!callbackRef.startsWith(`${callId}/`)) return;
    const reply = await roomOf(callId)
      .answer(sender, callbackRef, request, payload as never)
      .catch((error: Error) => ({ error: error.message }));
    write(callbackRef, { sender: 'media-server', requestId, message: reply });
  };

  const stop = database.watch('', ([callId, ...place], value: Value) => {
    const record = callId && place.length === 1 ? withLists(value) : null;
    if (isRequest(record)) void answer(callId!, record);
  });
  const cleaning = setInterval(() => {
    for (const [callId, room] of rooms) {
      for (const participant of [...room.participants.values()])
        if (participant.isSilentSince(Date.now() - SILENCE)) room.leave(participant.id);
      if (!room.participants.size) rooms.delete(callId);
    }
  }, SILENCE / 3);
  cleaning.unref();
  app.addHook('preClose', async () => {
    stop();
    clearInterval(cleaning);
    for (const room of rooms.values()) for (const id of [...room.participants.keys()]) room.leave(id);
  });
}
