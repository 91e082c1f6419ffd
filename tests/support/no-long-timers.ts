import { afterEach } from 'vitest';

const LONGEST = 60_000;
let found: Error | undefined;

/** Timers stand still while a device sleeps. A test in which a long one is started fails, and shows where that was. */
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
  // Fake timers take the place of `start` for a time.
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
