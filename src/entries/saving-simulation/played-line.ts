import { vi } from 'vitest';
import { wait } from '../../shell/helpers/wait';
import { RequestError } from '../../shell/requests/request-error';
import type { Line } from './played-forms';

/** Results of a press on "Save". Those that are listed twice are more frequent.
 *  - "lost": the change is stored, but the reply is lost
 *  - "cut": like "lost", and all further requests of this press fail
 *  - "away": the change isn't stored
 *  - "late": the request ends with a time-out, but the change is stored within `LATEST` milliseconds */
export const fates = ['stored', 'lost', 'cut', 'cut', 'away', 'away', 'late', 'refused'] as const;
export type Fate = (typeof fates)[number];

const LATEST = 29_000;

/** Simulates a bad connection. `fate` is set before each press on a button that saves a record, and decides how the
 *  requests of this press end. */
export class PlayedLine implements Line {
  #fate: Fate = 'stored';
  #isCut = false;

  constructor(private readonly roll: (sides: number) => number) {}

  get fate(): Fate {
    return this.#fate;
  }

  set fate(fate) {
    this.#fate = fate;
    this.#isCut = fate === 'away' && !this.roll(3);
  }

  read(): void {
    if (this.#isCut) throw RequestError.of({ status: 0 });
  }

  write(store: () => void): void {
    const { fate } = this;
    if (this.#isCut) throw RequestError.of({ status: 0 });
    // An error is ignored, because nobody waits for this reply any more.
    if (fate === 'late')
      void wait(this.roll(LATEST))
        .then(store)
        .catch(() => {});
    if (fate === 'stored' || fate === 'lost' || fate === 'cut') store();
    this.#isCut = fate === 'cut';
    const failure = { stored: undefined, lost: 504, cut: 0, away: 0, late: 0, refused: 400 }[fate];
    if (failure !== undefined) throw RequestError.of({ status: failure, isTimeout: fate === 'late' });
  }
}

/** Resolves or rejects like `work`, which a press on a button has started. Until then, the simulated time advances. */
export async function press<Reply>(work: Promise<Reply>): Promise<Reply> {
  let isDone = false;
  const end = () => {
    isDone = true;
  };
  work.then(end, end);
  while (!isDone) await vi.advanceTimersByTimeAsync(1000);
  return work;
}
