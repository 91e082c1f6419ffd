/*
 * Checks when a participant counts as connected. Table rows merge a few fields into a fake peer
 * and ask `isConnected` at one fixed time, so ages are exact to the millisecond. Sound and picture
 * appear apart and together, because either is enough.
 */
import { expect, test } from 'vitest';
import { fakePeer, fakeStream, fakeTrack } from '../testing/fake-group-peer';
import type { GroupCallPeer } from './group-call-peer';

/**
 * Has to exceed both freshness limits: without a usable video track the frame time is 0, which
 * must count as old.
 */
const NOW = 1_000_000;
/**
 * Measured but soundless: no level is above 0, so only a fresh ping makes such a peer count as
 * heard.
 */
const silent = [0, 0, 0, 0, 0, 0];

const said = (audio: boolean, video: boolean) => ({ audio, video, timestamp: NOW });
/**
 * The keys must equal the track ids below and the peer's id, or the lookups find nothing. By
 * default the ping is too old and the frame current.
 */
const monitors = (levels: number[] | undefined, ping = 0, isOnline = true, lastFrame = NOW) => ({
  statMonitor: {
    audioTrackStats: new Map(levels && [['mic', { idx: 0, data: levels }]]),
    videoTrackStats: new Map([['camera', { frames: 1, timestamp: lastFrame }]]),
  },
  networkMonitor: { isOnline, peerStates: new Map([['A', { timestamp: ping }]]) } as never,
});
const sound = (muted = false) => ({ audioStream: fakeStream(fakeTrack('audio', 'mic', muted)) });
const picture = (muted = false) => ({ videoStream: fakeStream(fakeTrack('video', 'camera', muted)) });

// Both limits are exclusive: a ping of 4999 ms counts, one of 5000 doesn't.
test.each<[string, Partial<GroupCallPeer>, boolean]>([
  ['nothing has arrived, whatever was said', { callState: { inCall: true, timestamp: NOW } }, false],
  ['sound, before anything is measured', sound(), true],
  ['sound is heard', { ...sound(), ...monitors([0, 0, 0.1]) }, true],
  ['said goodbye', { ...sound(), ...monitors([0.1]), callState: { inCall: false, timestamp: NOW } }, false],
  ['the own line is down', { ...sound(), ...picture(), ...monitors([0.1], NOW, false) }, false],
  ['silent with a fresh sign of life', { ...sound(), ...monitors(silent, NOW - 4999) }, true],
  ['silent for too long', { ...sound(), ...monitors(silent, NOW - 5000) }, false],
  ['not measured yet, without a sign of life', { ...sound(), ...monitors(undefined) }, false],
  ['microphone off', { ...sound(true), ...monitors(silent, NOW), streamState: said(false, true) }, true],
  ['gone with the microphone off', { ...sound(true), ...monitors(silent), streamState: said(false, true) }, false],
  ['no sound arrives', { ...sound(true), ...monitors(silent, NOW) }, false],
  ['only the picture arrives', { ...sound(true), ...picture(), ...monitors(silent) }, true],
  ['a frozen picture, for a moment', { ...picture(), ...monitors(silent, 0, true, NOW - 9000) }, true],
  ['a frozen picture of somebody who has gone', { ...picture(), ...monitors(silent, 0, true, NOW - 10_000) }, false],
  ['gone with the camera off', { ...picture(), ...monitors(silent), streamState: said(true, false) }, false],
  ['camera off', { ...picture(true), streamState: said(true, false) }, true],
  ['the picture stands still', { ...picture(true), streamState: said(true, true) }, false],
])('%s', (_what, fields, isThere) => {
  expect(Object.assign(fakePeer('A'), fields).isConnected(NOW)).toBe(isThere);
});
