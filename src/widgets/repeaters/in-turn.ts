import { untilIdle } from '../../shell/helpers/later';

/** As many as browsers ask one server for at a time, less what the rest of the application needs. */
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

/** Loads a few at a time. Of a long list that is scrolled fast most only pass by: on a slow line they would hold up those
 *  at which the user stops, so what isn't wanted any more when its turn comes is left out. */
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
