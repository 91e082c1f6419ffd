import { expect, test } from 'vitest';
import { startFeature } from '../shell/notifications/fake-start';
import { registerRecords } from './register';

test.each([['treatmentReminder', ['reminders'], 'reminders']])(
  'a notification of type "%s" reaches %j, and a tap on it opens %s',
  async (type, reached, section) => {
    expect(await startFeature(registerRecords).send(type)).toEqual([reached, section]);
  },
);
