/*
 * Covers `EntryChecks` after a clinic's script has assigned its own `validateEmail` and
 * `validatePassword` to the instance.
 */
import { expect, test } from 'vitest';
import { texts } from '../../localization';
import { fakeSignInServices } from '../services';
import { EntryChecks } from './entry-checks';

test('a script may add to the checks: then its answer counts, beside the field as well', async () => {
  const checks = new EntryChecks(fakeSignInServices({ messages: { showMessage: () => {} } }));
  // Bound before the replacement, these still run the class's own methods, so the new functions
  // can build on them without calling themselves.
  const [validateEmail, validatePassword] = [checks.validateEmail.bind(checks), checks.validatePassword.bind(checks)];
  checks.validateEmail = (text) => validateEmail(text) && text.endsWith('@rosenhof.example');
  checks.validatePassword = async (text) => (await validatePassword(text)) && /\d/.test(text);
  expect(['ann@rosenhof.example', 'ann@example.com', 'ann'].map((text) => checks.emailProblem(text))).toEqual([
    '',
    texts.clientEnterValidEmail,
    texts.clientEnterValidEmail,
  ]);
  // Both texts satisfy the built-in rules of eight characters and no white space. Only the missing
  // digit refuses the second.
  expect(await Promise.all(['Good-Health-1', 'Good-Health'].map((text) => checks.passwordProblem(text)))).toEqual([
    '',
    texts.clientPasswordInvalid,
  ]);
});
