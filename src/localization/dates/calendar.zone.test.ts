/*
 * Checks that dates on an open page follow a change of zone or day, and that a chosen day keeps
 * its date in other zones. The calendar caches zone and time, so each change needs
 * `calendar.update()` before a computed value is evaluated again.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { computed } from 'vue';
import { texts } from '../texts';
import { calendar } from './calendar';
import { formatDate } from './format-date';
import { scheduledDatesHelper } from './scheduled-dates';

const go = (zone: string) => {
  process.env.TZ = zone;
  calendar.update();
};
afterEach(() => void vi.useRealTimers());

test('what stands on an open page follows a flight, and midnight', () => {
  go('America/New_York');
  Object.assign(texts, { _language: 'en' });
  vi.useFakeTimers({ now: new Date('2027-05-10T02:00Z') });
  calendar.update();
  const dose = new Date('2027-05-10T12:00Z');
  const shown = computed(() => [formatDate(dose, 'dddd, d MMMM, H:mm'), scheduledDatesHelper.isToday(dose)]);
  // It is 22:00 on 9 May in New York, but already 05:00 on 10 May in Sofia.
  expect(shown.value).toEqual(['Monday, 10 May, 8:00', false]);
  go('Europe/Sofia');
  expect(shown.value).toEqual(['Monday, 10 May, 15:00', true]);
  // 21:00 UTC is midnight in Sofia, so 11 May begins.
  vi.setSystemTime(new Date('2027-05-10T21:00Z'));
  calendar.update();
  expect(shown.value[1]).toBe(false);
});

test.each(['Pacific/Honolulu', 'America/New_York', 'Europe/Sofia', 'Asia/Kolkata', 'Pacific/Auckland'])(
  'a day that was chosen in %s is the same day everywhere',
  (zone) => {
    for (const day of ['2027-01-31', '2027-05-01']) {
      go(zone);
      const midnight = new Date(`${day}T00:00`);
      const chosen = scheduledDatesHelper.getDayInAllZones(midnight);
      expect(scheduledDatesHelper.getDayBegunAt(midnight)).toEqual(chosen);
      // In January, Honolulu and Auckland are 23 hours apart and share a date for one hour a day
      // only.
      for (const other of ['Pacific/Honolulu', 'America/New_York', 'Europe/Sofia', 'Pacific/Auckland']) {
        go(other);
        expect(formatDate(chosen, 'yyyy-MM-dd')).toBe(day);
      }
    }
  },
);
