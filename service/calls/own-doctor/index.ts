/*
 * Watches `video-v2` in the database and reacts to what the `vemora` side of a call writes there.
 * The first record of an awaited call makes the doctor join, and `callclosed` makes them leave.
 * `endings` links the two: it has an entry as soon as joining begins, so further records of the
 * same call don't start a second doctor.
 */
import type { FastifyInstance } from 'fastify';
import type { ThreadMessage } from '../../../src/messages';
import { voiceOfDoctor } from '../../demo/directory-names';
import { connectionsOf } from '../../doctors/connections';
import type { World } from '../../world';
import type { Database } from '../database';
import { endCall } from '../end-call';
import { joinCall } from './own-doctor';

/** Lets a doctor take part in each call that a demo patient has asked for. The doctor joins and leaves together with
 *  the patient. */
export function answerCalls(app: FastifyInstance, world: World, database: Database): void {
  /** functions that end the running calls, by the call's id */
  const endings = new Map<string, Promise<() => void>>();

  function join(callId: string): void {
    // `delete` is true only for the patient who awaits this call, so the search also uses up the
    // request. A call that nobody awaits is ignored.
    const patient = [...world.patients.values()].find(({ awaitedCalls }) => awaitedCalls.delete(callId));
    if (!patient) return;
    const messages = patient.records('message') as unknown as ThreadMessage[];
    const { isAudioCall, shareId } = messages.find((message) => message.callId === callId)!;
    const share = connectionsOf(patient).find(({ _id }) => _id === shareId);
    const { doctorId = '', doctorName } = share?.associatedDoctor ?? {};
    const voice = `${voiceOfDoctor(doctorName)}-${patient.language}`;
    endings.set(callId, joinCall(database, { callId, doctorId, voice, isAudioCall }));
  }

  function leave(callId: string): void {
    const ending = endings.get(callId);
    if (!ending) return;
    endings.delete(callId);
    // The patient may leave while the doctor is still joining. The ending then runs as soon as
    // `joinCall` has resolved.
    void ending.then((end) => end());
    endCall(world, callId);
  }

  const stop = database.watch('video-v2', ([, callId, side, record], value) => {
    if (!callId || side !== 'vemora' || value === null) return;
    if (record === 'callclosed') leave(callId);
    else if (!endings.has(callId)) join(callId);
  });
  app.addHook('preClose', async () => {
    stop();
    for (const ending of endings.values()) (await ending)();
  });
}
