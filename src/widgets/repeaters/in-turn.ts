import { untilIdle } from '../../shell/helpers/later';

/** Number of pictures that are loaded at the same time. Browsers limit the number of requests to a server, and the rest
 *  of the application needs some of them. */
const AT_ONCE = 4;

interface Waiting {
  isWanted(): boolean;
  go(isTurn: boolean): void;
}

const waiting: Waiting[] = [];
let running = 0;

function next(): void {
  while (running < AT_ONCE && waiting.length) {
    const first = waiting.shift()!;
    const isTurn = first.isWanted();
    if (isTurn) running++;
    first.go(isTurn);
  }
}

/** Puts `load` into a queue and calls it when it is its turn, because only a few pictures are loaded at a time.
 *  Resolves with undefined, without loading, if the picture isn't wanted any more when its turn comes, for example
 *  because the user has scrolled past it. */
export async function inTurn<Value>(load: () => Promise<Value>, isWanted: () => boolean): Promise<Value | undefined> {
  const isTurn = await new Promise<boolean>((go) => {
    waiting.push({ isWanted, go });
    next();
  });
  if (!isTurn) return;
  try {
    await untilIdle();
    return isWanted() ? await load() : undefined;
  } finally {
    running--;
    next();
  }
}
