/*
 * Checks that `CallLogs` attaches a logger to a connection it was given before its database
 * opened, and that `unwatch` ends that log before the next connection gets its own.
 */
import { expect, test, vi } from 'vitest';
import { MemoryDatabase } from '../../platform/realtime-database/memory-database';
import { fakeServices } from '../../shell/fake-services';
import { FakePeer } from '../testing/fake-peer';
import { CallLogs } from './call-logs';

const database = new MemoryDatabase();
// Vitest moves this call above the imports, so `database` may be used only inside the function,
// which runs later.
vi.mock('../../platform/realtime-database', () => ({ openRealtimeDatabase: async () => database }));

test('a connection that was made before the log’s database came is logged, and the one after it', async () => {
  const services = fakeServices({ user: { getFeatureFlag: async () => ({ databaseURL: 'https://logs.example' }) } });
  const logs = new CallLogs(services, { callId: 'call', userId: 'patient' });
  const types = () => [...database.values.values()].map((record) => (record as { type: string }).type);
  const connect = () => {
    const pc = new FakePeer();
    logs.watch(pc as unknown as RTCPeerConnection);
    return pc;
  };
  const first = connect();
  // `current` is set once the database has opened, so an event raised earlier would have no
  // listener.
  await vi.waitFor(() => expect(logs.current).toBeDefined());
  first.dispatchEvent(new Event('connectionstatechange'));
  logs.unwatch();
  connect().dispatchEvent(new Event('negotiationneeded'));
  // Must add no third record, because `unwatch` has removed the listeners from `first`.
  first.dispatchEvent(new Event('connectionstatechange'));
  expect(types()).toEqual(['onConnectionStateChange', 'onNegotiationNeeded']);
  logs.dispose();
  expect(database.listeners).toBe(0);
});
