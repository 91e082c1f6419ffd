/*
 * Plays many simulated lives from numbered seeds, for three kinds of life. Each seed gets new
 * storages and a new life, whose `live()` rejects when the run fails. Failures are collected with
 * the steps that led to them, and the loop ends early at five. One error at the end lists them
 * all.
 */
import { afterAll, beforeAll, test, vi } from 'vitest';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { ChangedRecords } from './changed-records';
import { NewRecords } from './new-records';
import { OpenForm } from './open-form';

/** Seed of the first run. A failed run prints its seed, and `SEED=123 npx vitest run saving` repeats that run. */
const FIRST = Number(process.env.SEED ?? 1);
const RUNS = Number(process.env.RUNS ?? (process.env.SEED ? 1 : 300));

beforeAll(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems: [] } });
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterAll(() => void vi.useRealTimers());

test.each([
  ['forms: what is called saved is in the record', OpenForm],
  ['pages: each new record is there once', NewRecords],
  ['changes: the last choice counts, and every dose', ChangedRecords],
])(`${RUNS} %s`, { timeout: 3_600_000 }, async (_what, Life) => {
  const failures: string[] = [];
  for (let seed = FIRST; seed < FIRST + RUNS && failures.length < 5; seed++) {
    // Comes before the life is made, so that nothing stored under one seed reaches the next.
    for (const name of ['localStorage', 'sessionStorage']) vi.stubGlobal(name, new FakeStorage());
    const life = new Life(seed);
    await life.live().catch((error: Error) => {
      const place = RUNS === 1 ? error.stack! : error.message;
      failures.push([`SEED=${seed}`, ...life.steps, place].join('\n'));
    });
  }
  if (failures.length) throw new Error(failures.join('\n\n'));
});
