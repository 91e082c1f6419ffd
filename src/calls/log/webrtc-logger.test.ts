/*
 * Takes one `WebrtcLogger` through its life on a fake connection: offline, online and disposed.
 * The memory database shows after each stage which records were written.
 */
import { expect, test } from 'vitest';
import { MemoryDatabase } from '../../platform/realtime-database/memory-database';
import { FakePeer, FakeTrack } from '../testing/fake-peer';
import { WebrtcLogger } from './webrtc-logger';

interface Logged {
  type: string;
  eventIndex: number;
  data: Record<string, unknown>;
}

test('what happens to a connection is written while the line stands, without its password', () => {
  const database = new MemoryDatabase();
  const records = () => [...database.values.values()] as Logged[];
  const pc = new FakePeer();
  // Has a harmless line on either side of the password, so that the test notices if more than the
  // password line is removed.
  const sdp = 'v=0\r\na=ice-ufrag:abcd\r\na=ice-pwd:secret\r\na=mid:0\r\n';
  Object.assign(pc, { localDescription: { type: 'offer', sdp } });
  const facts = { callId: 'call', userId: 'patient' };
  const logger = new WebrtcLogger(database, false, pc as unknown as RTCPeerConnection, facts);
  pc.dispatchEvent(new Event('connectionstatechange'));
  expect(records()).toEqual([]);

  logger.setConnected(true);
  pc.dispatchEvent(new Event('connectionstatechange'));
  const track = new FakeTrack('video');
  pc.dispatchEvent(Object.assign(new Event('track'), { track }));
  // Set before the event is raised, because the logger reads the track's state when the event
  // arrives.
  track.muted = true;
  track.dispatchEvent(new Event('mute'));
  logger.logSignalling({ sdp: { type: 'answer', sdp } });
  // The numbers start at 1 because the event raised offline wasn't counted. The counter belongs to
  // the module, so an earlier test that logs something would shift them.
  expect(records()).toMatchObject([
    { type: 'onConnectionStateChange', ...facts, eventIndex: 1, data: { signalingState: 'stable', sctp: null } },
    { type: 'onTrack', eventIndex: 2 },
    { type: 'onTrackMute', eventIndex: 3, data: { kind: 'video', muted: true } },
    { type: 'signalling', eventIndex: 4 },
  ]);
  expect(JSON.stringify(records())).toContain('ice-ufrag');
  expect(JSON.stringify(records())).not.toContain('secret');

  logger.dispose();
  // Neither the connection nor the track may add a fifth record after `dispose`.
  pc.dispatchEvent(new Event('connectionstatechange'));
  track.dispatchEvent(new Event('unmute'));
  expect(records().length).toBe(4);
});
