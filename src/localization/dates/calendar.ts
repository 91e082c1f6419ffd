import { shallowReactive, watch } from 'vue';

const MINUTE = 60_000;

const zoneHere = () => new Intl.DateTimeFormat().resolvedOptions().timeZone;
const timeHere = () => {
  const now = calendar.now();
  return { day: now.toDateString(), minute: Math.floor(now.getTime() / MINUTE) };
};

/** Present time and zone, read only when first needed: the first screen shows no dates, and asking for the zone would
 *  delay the start. */
let seen: ({ zone: string } & ReturnType<typeof timeHere>) | undefined;
const present = () => {
  seen ??= shallowReactive({ zone: zoneHere(), ...timeHere() });
  return seen;
};

/** Functions that wait for a certain time. `calendar.at` adds them, and `calendar.tick` calls all of them several times
 *  a minute. Each one checks whether its time has come, and then runs its action. */
const waiting = new Set<() => void>();

/** Date, time and time zone of the patient. `day`, `zone` and `minute` are reactive. */
export const calendar = {
  /** Returns the present time. Pages that know the service's time replace this function, because the device's clock may
   *  be wrong by a day (clock skew). */
  now: (): Date => new Date(),

  get day(): string {
    return present().day;
  },

  get zone(): string {
    return present().zone;
  },

  /** Present time without seconds, for texts that show the time or depend on it. */
  get minute(): Date {
    return new Date(present().minute * MINUTE);
  },

  /** Updates the time and the time zone. Called when the user returns to the page, and when the device's offset from
   *  UTC has changed. */
  update(): void {
    if (seen) seen.zone = zoneHere();
    calendar.tick();
  },

  /** Updates the time. Each function in `waiting` then checks whether its moment has come. */
  tick(): void {
    calendar.updateTime();
    for (const look of [...waiting]) look();
  },

  /** Updates the time only, for example after the clock skew was corrected. Asking for the zone as well would take
   *  longer. */
  updateTime(): void {
    if (seen) Object.assign(seen, timeHere());
  },

  /** Calls `renew` when the day or the time zone changes, for texts that aren't rendered again by themselves.
   *  Returns a function that removes this listener. */
  onChange: (renew: () => void): (() => void) => watch([() => calendar.day, () => calendar.zone], renew),

  /** Calls `act` soon after `moment`. Returns a function that cancels the call. */
  at(moment: number, act: () => void): () => void {
    const look = () => {
      if (calendar.now().getTime() < moment) return;
      waiting.delete(look);
      act();
    };
    // `tick` calls `look` several times a minute, and when the user returns to the page. A separate timer for `moment`
    // would be late, because timers stop while a device sleeps.
    waiting.add(look);
    return () => void waiting.delete(look);
  },
};
