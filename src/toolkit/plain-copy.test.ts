/*
 * Checks that `plainCopy` yields a record that is independent of its source and can be cloned.
 */
import { expect, test } from 'vitest';
import { ObservableObject } from './observable-object';
import { plainCopy } from './plain-copy';

class Form extends ObservableObject {
  patient = { names: ['Ana'], born: new Date('1980-05-01'), photo: new File([], 'ana.jpg') };
}

test('a record of a view model is copied whole, can be handed to a worker, and no longer changes with it', () => {
  const form = new Form();
  expect(() => structuredClone(form.patient)).toThrow();
  // The proxy sits one level down in a plain object, so the copy succeeds only if proxies are
  // unwrapped at each level, not just at the top.
  const copy = plainCopy({ patient: form.patient });
  form.patient.names.push('Maria');
  form.patient.born.setFullYear(1990);
  expect(structuredClone(copy.patient.names)).toEqual(['Ana']);
  expect(copy.patient.born.getFullYear()).toBe(1980);
  expect(copy.patient.photo).toBeInstanceOf(File);
});
