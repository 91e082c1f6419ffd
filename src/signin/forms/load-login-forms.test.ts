import { expect, test } from 'vitest';
import { chooseForm } from './load-login-forms';
import type { LoginFormDefinition } from './login-form';

const form = (id: string, type: LoginFormDefinition['type'], isDefault = false) => ({ id, type, isDefault });
const forms = [form('1', 'beforeLogin'), form('2', 'beforeLogin', true), form('3', 'afterEssentials')];

test.each([
  ['beforeLogin', undefined, '2'],
  ['beforeLogin', '1', '1'],
  ['beforeLogin', '3', undefined],
  ['afterEssentials', '3', '3'],
] as const)('of the type %s and the id %s the form %s is shown', (type, wanted, id) => {
  expect(chooseForm(forms, type, wanted)?.id).toBe(id);
});
