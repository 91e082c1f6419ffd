/*
 * Checks searching, choosing and confirming in the value list, without a screen. `listOf` builds a
 * list of three values with a fake message dialog and a listener for `done`, and the tests then
 * change the search text, toggle values and confirm.
 */
import { expect, test, vi } from 'vitest';
import { fakeServices } from '../../../shell/fake-services';
import { FormSelectValueViewModel } from './form-select-value-view-model';

function listOf(isMultiple: boolean) {
  const showMessage = vi.fn();
  const list = new FormSelectValueViewModel(
    fakeServices({ dialogs: { showMessage } }),
    ['Asthma', 'Flu', 'Hay fever'],
    isMultiple,
  );
  const done = vi.fn();
  list.bind('done', done);
  return { done, list, showMessage };
}

// Both rows make the same choices. With several allowed, 'Hay fever' stays chosen while 'asth'
// hides it; otherwise 'Asthma' takes its place.
test.each([
  ['several: those that the search hides stay', true, ['Hay fever', 'Asthma']],
  ['one: the last', false, ['Asthma']],
])('%s', (_name, isMultiple, values) => {
  const { done, list } = listOf(isMultiple);
  // Trimmed and in lower case this is 'fev', which occurs in 'Hay fever' alone.
  list.searchText = ' FEV ';
  expect(list.foundItems).toEqual(['Hay fever']);
  list.toggle('Hay fever');
  list.searchText = 'asth';
  list.toggle('Asthma');
  list.onSelect();
  expect(done).toHaveBeenCalledExactlyOnceWith({ text: values.join(', '), values });
});

test('nothing is no answer', () => {
  const { done, list, showMessage } = listOf(true);
  list.toggle('Flu');
  // The second toggle takes the value out again, so the list confirms with nothing chosen.
  list.toggle('Flu');
  list.onSelect();
  expect(done).not.toHaveBeenCalled();
  expect(showMessage).toHaveBeenCalledOnce();
});
