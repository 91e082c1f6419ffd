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

/** Queue for pictures: loads a few at a time. Pictures that are no longer wanted when their turn comes are skipped.
 *  Otherwise, after fast scrolling, they would delay the pictures at which the user stops. */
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
