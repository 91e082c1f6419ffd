import { text } from '../../demo/texts';
import { newId } from '../../world';
import { recordingsOf } from '../recordings';
import type { Card, Scene } from './card';

/** Returns the data with which a page joins a new call. */
const newCall = () => ({ callId: newId(), version: 2, useVP8: true }) as const;

export const call: Card = {
  words: text('call', 'Anruf', 'обаждане'),
  write: () => ({ ...newCall(), callRequestStart: true }),
};

export const audioCall: Card = {
  words: text('phone', 'Telefon', 'телефон'),
  write: () => ({ ...newCall(), callRequestStart: true, isAudioCall: true }),
};

export const groupCall: Card = {
  write: () => ({ ...newCall(), groupCallRequestStart: true }),
};

const startsIn = ({ patient, share }: Scene) =>
  patient
    .records('message')
    .filter(
      ({ shareId, callRequestStart, groupCallRequestStart }) =>
        shareId === share._id && (callRequestStart || groupCallRequestStart),
    );

/** Message that ends the last call of the conversation. */
export const callEnd: Card = {
  write: (scene) => ({
    callRequestEnd: true,
    callId: startsIn(scene).at(-1)?.callId as string | undefined,
  }),
};

/** Recorded call in which the patient took part. */
export const recordedCall: Card = {
  write: ({ patient }) => ({
    ...newCall(),
    callRequestStart: true,
    callConnected: true,
    hasRecording: true,
    recordingsReady: true,
    recordings: recordingsOf(patient),
  }),
};

/** Adds the video to a recorded call that has none yet. */
export const recordingsReady: Card = {
  write(scene) {
    const call = startsIn(scene).findLast(({ hasRecording, recordings }) => hasRecording && !recordings);
    const recordings = recordingsOf(scene.patient);
    if (call) Object.assign(call, { recordings, recordingsReady: true });
    return { systemMessageType: 'recordingsReady', customMessageData: { messageId: call?._id, recordings } };
  },
};
