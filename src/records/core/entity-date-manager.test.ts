/*
 * Asks for the end of an illness once per row, makes a choice in the window, confirms it and
 * compares the resulting date. The clock stands still at 2026-05-20T15:00Z, which is the latest
 * possible answer, and the start in the row is the earliest.
 */
import { expect, test, vi } from 'vitest';
import { EntityDateManager } from './entity-date-manager';

// Replaces the window's component, because these tests don't render it.
vi.mock('./EntityDateWindow.vue', () => ({ default: {} }));
vi.useFakeTimers({ now: new Date('2026-05-20T15:00Z'), toFake: ['Date'] });

test.each<[string, string, (manager: EntityDateManager) => void, string]>([
  ['today', '2026-05-01T10:00Z', () => {}, '2026-05-20T15:00Z'],
  ['yesterday', '2026-05-01T10:00Z', (manager) => manager.select(2), '2026-05-19T10:00Z'],
  ['on a day', '2026-05-01T10:00Z', (manager) => chose(manager, '2026-05-05T10:00Z'), '2026-05-05T10:00Z'],
  ['in the future', '2026-05-01T10:00Z', (manager) => chose(manager, '2031-05-05T10:00Z'), '2026-05-20T15:00Z'],
  ['before it began', '2026-05-01T10:00Z', (manager) => chose(manager, '2026-04-05T10:00Z'), '2026-05-01T10:00Z'],
])('an illness that ended %s', async (_, start, choose, expected) => {
  const manager = new EntityDateManager({ windowService: { addOwn: () => {} } as never });
  const end = manager.completeEntity('', new Date(start), 'Cough');
  // The window is loaded asynchronously, and opening it resets the choice to today, so a choice
  // made before this point would be lost.
  await vi.waitFor(() => expect(manager.isOpen).toBe(true));
  expect(manager.name).toBe('Cough');
  choose(manager);
  manager.onDone();
  expect((await end)?.toISOString().slice(0, 16)).toBe(expected.slice(0, 16));
});

function chose(manager: EntityDateManager, date: string): void {
  manager.select(3);
  manager.chooseDate(new Date(date));
}
