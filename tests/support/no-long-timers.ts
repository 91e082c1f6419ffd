import { afterEach } from 'vitest';

const LONGEST = 60_000;
let found: Error | undefined;

/** Makes a test fail if it starts a long timer, because timers stop while a device sleeps. The error shows where the
 *  timer was started. */
for (const name of ['setTimeout', 'setInterval'] as const) {
  const original = globalThis[name];
  let start = original as (...args: unknown[]) => unknown;
  const guarded = (work: unknown, wait = 0, ...rest: unknown[]) => {
    if (Number(wait) > LONGEST) {
      found = new Error('A device may sleep meanwhile, and timers with it: use calendar.at');
      Error.captureStackTrace(found, guarded);
    }
    return start(work, wait, ...rest);
  };
  // Fake timers replace `start` for a while.
  Object.defineProperty(globalThis, name, {
    configurable: true,
    enumerable: true,
    get: () => guarded,
    set: (other) => {
      start = other === guarded ? original : other;
    },
  });
}

afterEach(() => {
  const error = found;
  found = undefined;
  if (error) throw error;
});
