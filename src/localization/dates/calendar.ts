import { shallowReactive, watch } from 'vue';

const look = () => ({
  zone: new Intl.DateTimeFormat().resolvedOptions().timeZone,
  day: calendar.now().toDateString(),
});

/** The first screen has no dates, and asking for the zone takes a part of the start. */
let seen: ReturnType<typeof look> | undefined;
const today = () => {
  seen ??= shallowReactive(look());
  return seen;
};

/** Where and on which day the patient is. Whatever is drawn with a date or an hour reads it, and is drawn anew when the page
 *  has been open over midnight or over a border. */
export const calendar = {
  /** The device's clock may be wrong by a day. A page that knows better replaces it. */
  now: (): Date => new Date(),

  get day(): string {
    return today().day;
  },

  get zone(): string {
    return today().zone;
  },

  /** To be called now and then, and at each return. */
  update(): void {
    if (seen) Object.assign(seen, look());
  },

  /** Now may be another moment than it was thought to be. The zone stays, and would take longer to ask for. */
  updateDay(): void {
    if (seen) seen.day = calendar.now().toDateString();
  },

  /** For what was written once, and isn't drawn anew by itself. Answers the function that ends it. */
  onChange: (renew: () => void): (() => void) => watch([() => calendar.day, () => calendar.zone], renew),
};
