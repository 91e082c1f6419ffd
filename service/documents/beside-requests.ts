import { Piscina } from 'piscina';
import type * as jobs from './jobs';

type Jobs = typeof jobs;

/** Time-out for a job in milliseconds. */
const MOST_TIME = 60_000;

const workers = new Piscina({
  filename: new URL('./start-jobs.mjs', import.meta.url).href,
  minThreads: 0,
  maxThreads: 2,
  idleTimeout: 60_000,
  resourceLimits: { maxOldGenerationSizeMb: 1024 },
});

/** Runs a job of `jobs.ts` in a worker thread, so that requests aren't blocked. A file that needs too much memory or
 *  time only ends its own job. */
export const besideRequests = <Name extends keyof Jobs>(
  name: Name,
  input: Parameters<Jobs[Name]>[0],
): Promise<Awaited<ReturnType<Jobs[Name]>>> => workers.run({ name, input }, { signal: AbortSignal.timeout(MOST_TIME) });
