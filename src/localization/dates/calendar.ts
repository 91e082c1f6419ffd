import { shallowReactive, watch } from 'vue';

const MINUTE = 60_000;

const zoneHere = () => new Intl.DateTimeFormat().resolvedOptions().timeZone;
const timeHere = () => {
  const now = calendar.now();
  return { day: now.toDateString(), minute: Math.floor(now.getTime() / MINUTE) };
};

/** The first screen has no dates, and asking for the zone takes a part of the start. */
let seen: ({ zone: string } & ReturnType<typeof timeHere>) | undefined;
const present = () => {
  seen ??= shallowReactive({ zone: zoneHere(), ...timeHere() });
  return seen;
};

/** Each acts once its moment has come. */
const waiting = new Set<() => void>();

/** Where the patient is, and what time it is there. Whatever is drawn with a date or an hour reads it, and is drawn anew when
 *  the page has been open over midnight or over a border. */
export const calendar = {
  /** The device's clock may be wrong by a day. A page that knows better replaces it. */
  now: (): Date => new Date(),

  get day(): string {
    return present().day;
  },

  get zone(): string {
    return present().zone;
  },

  /** For what shows the present time, or depends on it. */
  get minute(): Date {
    return new Date(present().minute * MINUTE);
  },

  /** To be called at each return. */
  update(): void {
    if (seen) seen.zone = zoneHere();
    calendar.tick();
  },

  /** To be called now and then. */
  tick(): void {
    calendar.updateTime();
    for (const look of [...waiting]) look();
  },

  /** Now may be another moment than it was thought to be. The zone stays, and would take longer to ask for. */
  updateTime(): void {
    if (seen) Object.assign(seen, timeHere());
  },

  /** For what was written once, and isn't drawn anew by itself. Answers the function that ends it. */
  onChange: (renew: () => void): (() => void) => watch([() => calendar.day, () => calendar.zone], renew),

  /** Runs `act` within seconds of a moment that is minutes or months ahead: timers stand still while a device sleeps.
   *  Answers the function that ends it. */
  at(moment: number, act: () => void): () => void {
    const look = () => {
      if (calendar.now().getTime() < moment) return;
      waiting.delete(look);
      act();
    };
    waiting.add(look);
    return () => void waiting.delete(look);
  },
};
