import { shallowReactive, watch } from 'vue';

const zoneNow = (): string => new Intl.DateTimeFormat().resolvedOptions().timeZone;

/** Where and on which day the patient is. Whatever is drawn with a date or an hour reads it, and is drawn anew when the page
 *  has been open over midnight or over a border. */
export const calendar = {
  /** The device's clock may be wrong by a day. A page that knows better replaces it. */
  now: (): Date => new Date(),

  get day(): string {
    return seen.day;
  },

  get zone(): string {
    return seen.zone;
  },

  /** To be called now and then, and at each return. */
  update(): void {
    Object.assign(seen, { zone: zoneNow(), day: calendar.now().toDateString() });
  },

  /** For what was written once, and isn't drawn anew by itself. Answers the function that ends it. */
  onChange: (renew: () => void): (() => void) => watch([() => seen.day, () => seen.zone], renew),
};

const seen = shallowReactive({ zone: zoneNow(), day: calendar.now().toDateString() });
