/*
 * Checks which module the payload `treatmentReminder` updates and which section it leads to.
 */
import { expect, test } from 'vitest';
import { startFeature } from '../shell/notifications/fake-start';
import { registerRecords } from './register';

test('a reminder brings the list of what is due up to date, and a tap on it opens that list', async () => {
  const updated: string[] = [];
  // Every module writes down its own name, so an update of a wrong module would show in `updated`.
  const moduleOf = (name: string) => ({ updateReminders: async () => void updated.push(name) });
  const moduleService = { register() {}, getModuleByName: moduleOf as never };
  expect(await startFeature(registerRecords, { moduleService }).send('treatmentReminder')).toEqual([[], 'reminders']);
  expect(updated).toEqual(['reminders']);
});
