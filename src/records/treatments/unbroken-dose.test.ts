/*
 * Checks that a space after a digit becomes non-breaking while other spaces stay ordinary.
 */
import { expect, test } from 'vitest';
import { unbrokenDose } from './unbroken-dose';

test('each dose in a name stays with its unit, and the words around it may go to the next line', () => {
  expect(unbrokenDose('Ramipril 5 mg plus HCT 12.5 mg akut')).toBe('Ramipril 5\u00a0mg plus HCT 12.5\u00a0mg akut');
});
