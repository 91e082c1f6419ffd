import { mkdtempSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { StartProblem, start } from './start';

const host = '127.0.0.1';

test('a port in use and a missing build are told in one line', async () => {
  const dist = mkdtempSync(join(tmpdir(), 'dist-'));
  await expect(start({ port: 0, host, dist })).rejects.toThrow(
    new StartProblem('The application is not built yet: npm run build'),
  );

  writeFileSync(join(dist, 'home.en.html'), '<!doctype html>');
  const other = createServer();
  await new Promise<void>((resolve) => other.listen(0, host, resolve));
  const { port } = other.address() as { port: number };
  await expect(start({ port, host, dist })).rejects.toThrow(`Port ${port} is in use.`);
  other.close();
});
