import { shallowReactive } from 'vue';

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

  /** To be called now and then, and at each return. Answers whether anything has changed. */
  update(): boolean {
    const { day, zone } = seen;
    Object.assign(seen, { zone: zoneNow(), day: calendar.now().toDateString() });
    return day !== seen.day || zone !== seen.zone;
  },
};

const seen = shallowReactive({ zone: zoneNow(), day: calendar.now().toDateString() });
