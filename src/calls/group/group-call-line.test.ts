/*
 * Checks `GroupCallLine` against a database in memory. Tests switch `database.online` to cut and
 * restore the connection, and trigger events of the media server by hand. What the line tells the
 * others is read back from the places of participant `A`. Wherever a test starts the line,
 * `mediaServer.start` is replaced, so no connection to a media server is needed.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { MemoryDatabase } from '../../platform/realtime-database/memory-database';
import { fakeTrack } from '../testing/fake-group-peer';
import { GroupCallLine } from './group-call-line';
import type { Direction, WayState } from './media-server/media-server-client';

let database: MemoryDatabase;
let line: GroupCallLine;
const microphone = fakeTrack('audio', 'mic');
const place = (participant: string, kind: string) => `call/${participant}/${kind}`;
/**
 * Undefined as long as the line has written nothing of this kind.
 */
const read = (kind: string) => (database.values.get(place('A', kind)) as { message: object } | undefined)?.message;

/**
 * `isOn` must be a new object each time, because the line keeps it and changes it when the
 * microphone or camera is switched.
 */
const open = () =>
  new GroupCallLine({
    database,
    callId: 'call',
    myId: 'A',
    otherPeers: ['B', 'C'],
    isVideoCall: true,
    isOn: { audio: true, video: true },
    device: {} as never,
  });

beforeEach(() => {
  database = new MemoryDatabase();
});

test('it begins once the own tracks and the database are there, and again after a lost line', async () => {
  database.online = false;
  line = open();
  const start = vi.spyOn(line.mediaServer, 'start').mockResolvedValue(true);
  const stop = vi.spyOn(line.mediaServer, 'stop').mockResolvedValue();
  await Promise.resolve();
  line.start(microphone);
  // Without the database nothing may start, and what never started needn't be stopped.
  expect([start.mock.calls.length, stop.mock.calls.length]).toEqual([0, 0]);
  database.online = true;
  await vi.waitFor(() => expect([start.mock.calls.length, read('callstate')]).toMatchObject([1, { inCall: true }]));
  line.toggleMicrophone(false);
  database.online = false;
  database.online = true;
  // Losing the database stops the media server once, and its return starts it a second time with
  // the tracks kept from `start`.
  expect([start.mock.calls.length, stop.mock.calls.length]).toEqual([2, 1]);
  // The microphone was switched off before the interruption, and the others still learn so
  // afterwards.
  expect(read('streamstate')).toMatchObject({ audio: false, video: true });
  line.dispose();
  await vi.waitFor(() => expect([read('callstate'), database.listeners]).toMatchObject([{ inCall: false }, 1]));
});

test('a microphone that comes again after the line was lost without it is sent with a new start', async () => {
  line = open();
  const start = vi.spyOn(line.mediaServer, 'start').mockResolvedValue(true);
  const replace = vi.spyOn(line.mediaServer, 'replaceTrack').mockResolvedValue(true);
  line.start(microphone);
  const [another, third] = [fakeTrack('audio', 'another'), fakeTrack('audio', 'third')];
  await line.replaceTrack(another);
  expect(start).toHaveBeenCalledOnce();
  replace.mockResolvedValue(false);
  await line.replaceTrack(third);
  // The first call came from `line.start`. The second one carries the new microphone, as the line
  // stores a track before it tries to replace it; there is no camera, hence `undefined`.
  expect(start.mock.calls.slice(1)).toEqual([[third, undefined]]);
  line.dispose();
});

test('a way that isn’t found is looked for anew, whatever the other one does, until the call is over', async () => {
  vi.useFakeTimers();
  line = open();
  const start = vi.spyOn(line.mediaServer, 'start').mockResolvedValue(true);
  const told: boolean[] = [];
  line.bind('way', ({ isFound }) => told.push(isFound));
  const tell = (direction: Direction, state: WayState) => line.mediaServer.trigger('way', { direction, state });
  // Counts only the starts within the given time, since the mock is cleared first.
  const tries = async (seconds: number) => {
    start.mockClear();
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    return start.mock.calls.length;
  };
  line.start(microphone);
  await tries(0);
  tell('send', 'searching');
  tell('recv', 'searching');
  // The others can hear the user by now, but the user can't hear them yet. So the connection doesn't count as
  // established.
  tell('send', 'found');
  expect([await tries(9), told]).toEqual([0, []]);
  // Receiving is given up after 10 seconds, and the next start follows 2 seconds later, at 12. The
  // two waits of 9 and 4 seconds reach 13.
  expect([await tries(4), told]).toEqual([1, [false]]);
  for (const direction of ['send', 'recv'] as const) {
    tell(direction, 'searching');
    tell(direction, 'found');
  }
  expect([await tries(60), told.at(-1)]).toEqual([0, true]);
  // An interruption is told at once, but a new start would come only after the time-out. The way
  // is found again after 9 seconds, which cancels it.
  tell('recv', 'interrupted');
  expect([await tries(9), told.at(-1)]).toEqual([0, false]);
  tell('recv', 'found');
  expect([await tries(60), told.at(-1)]).toEqual([0, true]);
  // Both directions are lost, yet only one start follows, because the second loss replaces the
  // timer of the first.
  for (const direction of ['send', 'recv'] as const) tell(direction, 'lost');
  expect(await tries(3)).toBe(1);
  tell('send', 'searching');
  line.dispose();
  expect(await tries(60)).toBe(0);
  vi.useRealTimers();
});

test('it believes only what participants say of themselves, and tells newcomers what is switched on', async () => {
  await database.set(place('B', 'callstate'), { sender: 'B', broadcast: 'callstate', message: { inCall: true } });
  // Written by `B` in the place of `C`, so it must be ignored.
  await database.set(place('C', 'callstate'), { sender: 'B', broadcast: 'callstate', message: { inCall: false } });
  line = open();
  const heard: object[] = [];
  line.bind('peercallstate', (state) => heard.push(state));
  await vi.waitFor(() => expect(heard).toEqual([{ peerId: 'B', callState: { inCall: true } }]));
  // The line was never started. It writes this because `B` is in the call and may not know the
  // state yet.
  expect(read('streamstate')).toMatchObject({ audio: true, video: true });
  line.dispose();
});

test('whose clock is wrong is there as long as they say so, and nobody because of what they said yesterday', async () => {
  vi.useFakeTimers({ now: 1_000_000 });
  const pings = (participant: string, ping: number) => database.set(place(participant, 'timestamp'), { ping });
  // This sign of life is there before the line opens. Though just a millisecond old, it doesn't
  // count, and `C` keeps the time 0.
  await pings('C', 999_999);
  line = open();
  // The clock of `B` is a minute slow. What counts is when the sign arrives by the user's own
  // clock, so the time is 1,000,000 and not 940,000.
  await pings('B', 1_000_000 - 60_000);
  expect([...line.networkMonitor.peerStates].map(([id, { timestamp }]) => [id, timestamp])).toEqual([
    ['B', 1_000_000],
    ['C', 0],
  ]);
  line.dispose();
  vi.useRealTimers();
});

test('signs of life stop while the database is away', async () => {
  vi.useFakeTimers();
  line = open();
  const ping = () => (database.values.get(place('A', 'timestamp')) as { ping: number }).ping;
  await vi.advanceTimersByTimeAsync(1000);
  const last = ping();
  database.online = false;
  await vi.advanceTimersByTimeAsync(3000);
  expect(ping()).toBe(last);
  database.online = true;
  await vi.advanceTimersByTimeAsync(1000);
  // A sign of life carries the time at which it is written: 3 seconds away and 1 second back make
  // 4000.
  expect(ping()).toBe(last + 4000);
  line.dispose();
  vi.useRealTimers();
});
