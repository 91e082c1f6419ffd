/*
 * Runs the call database on a real local port and connects the application's own realtime client
 * to it, so both ends are tested together. Both tests close the service and start it again on the
 * same port, because the clients keep trying the address that they know.
 */
import fastify, { type FastifyInstance } from 'fastify';
import { afterEach, expect, test, vi } from 'vitest';
import { openRealtimeDatabase } from '../../../src/platform/realtime-database';
import { callDatabase, type Database } from '.';

let service: FastifyInstance;
// Closes the service that was started last, since `start` replaces the variable.
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  return service.close();
});

/**
 * Port 0 lets the system choose a free port. It is returned so that a restart can use the same
 * one.
 */
async function start(port = 0): Promise<{ database: Database; port: number }> {
  service = fastify({ forceCloseConnections: true });
  const database = callDatabase(service);
  await service.listen({ port, host: '127.0.0.1' });
  return { database, port: (service.server.address() as { port: number }).port };
}

/** Opens a separate connection to the database, as each page does. */
const open = (port: number, name: string) =>
  openRealtimeDatabase({ databaseURL: `http://127.0.0.1:${port}/?ns=calls`, projectId: 'calls' }, `${name} ${port}`);

test('pages hear each other, also what is gone at once, and again after the service has restarted', async () => {
  const { database, port } = await start();
  const [one, other] = await Promise.all([open(port, 'one'), open(port, 'other')]);
  const [heard, states, lines]: [unknown[], unknown[], boolean[]] = [[], [], []];
  other.onConnection((isOnline) => lines.push(isOnline));
  other.onChildAdded('call', (value) => heard.push(value));
  other.onValue('call/one/callstate', (value) => states.push(value));
  // The null shows that the watcher on the still empty path is active. Writing earlier could mean
  // that the short-lived record is missed.
  await vi.waitFor(() => expect([lines.at(-1), states]).toEqual([true, [null]]), { timeout: 15_000 });

  const long = 'x'.repeat(40_000);
  const key = await one.push('call', { sender: 'one', message: { long, nothing: undefined } });
  void one.remove(`call/${key}`);
  await one.set('call/one/callstate', { inCall: true });
  await vi.waitFor(() =>
    expect([heard[0], states]).toEqual([{ sender: 'one', message: { long } }, [null, { inCall: true }]]),
  );
  // The removal was sent before this last write on the same connection, so only the call state is
  // left.
  expect(database.get('call')).toEqual({ one: { callstate: { inCall: true } } });

  await service.close();
  await vi.waitFor(() => expect(lines.at(-1)).toBe(false));
  // The new service has an empty database and knows no watchers, so the write below is heard only
  // if the client has subscribed again by itself.
  await start(port);
  await vi.waitFor(() => expect(lines.at(-1)).toBe(true), { timeout: 15_000 });
  await one.set('call/one/callstate', { inCall: false });
  await vi.waitFor(() => expect(states.at(-1)).toEqual({ inCall: false }));
});

test('whoever is in a call has the line again soon, also when they look at something else meanwhile', async () => {
  // Node has no `document`. The stub must exist before the connection is opened, so that the
  // client can listen for changes of visibility.
  const document = Object.assign(new EventTarget(), { hidden: false });
  vi.stubGlobal('document', document);
  const { port } = await start();
  const page = await open(port, 'page');
  const lines: boolean[] = [];
  page.onConnection((isOnline) => lines.push(isOnline));
  await vi.waitFor(() => expect(lines.at(-1)).toBe(true), { timeout: 15_000 });
  document.hidden = true;
  document.dispatchEvent(new Event('visibilitychange'));
  // Makes the random pauses between two attempts to connect as long as possible.
  vi.spyOn(Math, 'random').mockReturnValue(0.99);
  await service.close();
  await vi.waitFor(() => expect(lines.at(-1)).toBe(false));
  await start(port);
  // The limit is shorter than for the first connection, although the page is hidden and the pauses
  // are at their longest.
  await vi.waitFor(() => expect(lines.at(-1)).toBe(true), { timeout: 5000 });
});
