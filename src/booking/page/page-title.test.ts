/*
 * Checks the title and back button that headerOf chooses for a path: first for pages with an
 * ordinary header, then for the exceptions.
 */
import { expect, test } from 'vitest';
import { headerOf } from './page-title';

// '/clinics' also begins with '/clinic', so its row fails if the shorter beginning is tried first.
// An unknown path still leads back, with an empty title.
test.each([
  ['/doctor/anna', 'Specialist'],
  ['/doctors?city=varna', 'Find a specialist'],
  ['/patient/appointments/7', 'Appointment details'],
  ['/clinics', 'Find a clinic'],
  ['/clinic/12', 'Clinic'],
  ['/booking', 'Appointment details'],
  ['/booking/error', 'Specialist'],
  ['/patient/history', 'Past appointments'],
  ['/favorites', 'My specialists'],
  ['/waiting-list', 'Waiting list'],
  ['/elsewhere', ''],
])('%s is called "%s", and leads back', (path, title) => {
  expect(headerOf(path, '/patient')).toEqual({ showBack: true, showBackArrow: true, title });
});

test('some pages have no header, or nothing to go back to', () => {
  expect(headerOf('/patient', '/patient').showBack).toBe(false);
  expect(headerOf('/booking/confirmed', '/').showBack).toBe(false);
  expect(headerOf('/professionals/bg', '/')).toEqual({
    showBack: true,
    showBackArrow: false,
    title: 'All professionals',
  });
});
