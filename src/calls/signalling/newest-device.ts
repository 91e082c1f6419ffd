import type { RealtimeDatabase } from '../../platform/realtime-database';

/** Two devices of one patient would take the others from each other without end: the call belongs to the one that joined
 *  last. Writes that at `place`, and tells once another has done so. Answers the function that ends it. */
export function takeCall(database: RealtimeDatabase, place: string, onTaken: () => void): () => void {
  const id = crypto.randomUUID();
  let isOver = false;
  let stopListening: (() => void) | undefined;
  const listen = () => {
    if (isOver) return;
    stopListening = database.onValue(place, (value) => {
      if (value && value !== id) onTaken();
    });
  };
  // What stands there before is of an older device.
  database.set(place, id).then(listen, (error) => console.error('Other devices were not told:', error));
  return () => {
    isOver = true;
    stopListening?.();
  };
}
