/*
 * Runs the layer script as a process of its own in a temporary folder and checks its exit status:
 * 0 while `src` holds only a folder that it knows, and 1 once an unknown one is added.
 */
import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { expect, test } from 'vitest';

const script = resolve('build/layers.mjs');

test('a folder that nobody has named gets no rules, and is refused', () => {
  const cwd = mkdtempSync(join(tmpdir(), 'layers-'));
  // The script reads `src` and writes its result relative to `cwd`, so the project's own rules
  // stay untouched.
  const check = () => spawnSync(process.execPath, [script], { cwd, encoding: 'utf8' });
  mkdirSync(join(cwd, 'src/doctors'), { recursive: true });
  expect(check().status).toBe(0);
  mkdirSync(join(cwd, 'src/vaccinations'));
  expect(check()).toMatchObject({ status: 1, stderr: expect.stringContaining('src/vaccinations') });
});
