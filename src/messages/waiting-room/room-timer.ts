import { serviceNow } from '../../shell/requests/service-clock';

/** Timers count in 32 bits: a longer wait would end at once. */
const LONGEST = 2 ** 31 - 1;

let timer: ReturnType<typeof setTimeout> | undefined;

/** The page waits for one room at a time. It goes on when the user leaves the room. */
export function openRoomAt(time: number, open: () => void): void {
  clearTimeout(timer);
  const left = time - serviceNow();
  timer = setTimeout(left > LONGEST ? () => openRoomAt(time, open) : open, Math.min(left, LONGEST));
}
