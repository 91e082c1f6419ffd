import type { RealtimeDatabase } from '../../platform/realtime-database';

/** Calls `onTaken` when the patient joins the call on another device: only the last device stays in the call. */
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
  // Listens only after writing, because the earlier value is the id of an older device.
  database.set(place, id).then(listen, (error) => console.error('Other devices were not told:', error));
  return () => {
    isOver = true;
    stopListening?.();
  };
}
