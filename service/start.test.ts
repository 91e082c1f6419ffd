/*
 * Starts the service under conditions that must fail, and expects rejections that name the
 * problem: a missing build, a taken port, and places where nothing can listen.
 */
import { mkdtempSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { StartProblem, tryPlace } from './place';
import { start } from './start';

const host = '127.0.0.1';

test('a port in use and a missing build are told in one line', async () => {
  const dist = mkdtempSync(join(tmpdir(), 'dist-'));
  await expect(start({ port: 0, host, dist })).rejects.toThrow(
    new StartProblem('The application is not built yet: npm run build'),
  );

  // `start` looks only for this file to decide that a build exists, so it now gets as far as
  // listening.
  writeFileSync(join(dist, 'home.en.html'), '<!doctype html>');
  const other = createServer();
  // Port 0 takes any free port, which stays occupied until `close` for both checks below.
  await new Promise<void>((resolve) => other.listen(0, host, resolve));
  const { port } = other.address() as { port: number };
  await expect(tryPlace({ port, host })).rejects.toThrow(`Port ${port} is in use.`);
  await expect(start({ port, host, dist })).rejects.toThrow(`Port ${port} is in use.`);
  other.close();
});

test.each([
  ['no port', { port: Number('abc'), host }],
  ['an address of another machine', { port: 0, host: '192.0.2.200' }],
])('%s is told in one line too', async (_what, place) => {
  await expect(tryPlace(place)).rejects.toThrow(StartProblem);
});
