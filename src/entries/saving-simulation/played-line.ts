import { vi } from 'vitest';
import { wait } from '../../shell/helpers/wait';
import { RequestError } from '../../shell/requests/request-error';
import type { Line } from './played-forms';

/** How a change ends: "lost" is stored without an answer, "cut" as well, and nothing can be read after it; "late" is stored after
 *  the time-out. */
export const fates = ['stored', 'lost', 'cut', 'cut', 'away', 'away', 'late', 'refused'] as const;
export type Fate = (typeof fates)[number];

const LATEST = 29_000;

/** A bad line: `fate` is that of the next press. */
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
    // Nobody hears any more that it was refused.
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

/** Presses, and lets the time pass until there is an answer. */
export async function press<Reply>(work: Promise<Reply>): Promise<Reply> {
  let isDone = false;
  const end = () => {
    isDone = true;
  };
  work.then(end, end);
  while (!isDone) await vi.advanceTimersByTimeAsync(1000);
  return work;
}
