import { expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { MissingFileError } from '../../shell/helpers/missing-file';
import { hostPage } from './host-page';

test.each([
  ['the line is gone, and with it what a save needs', new MissingFileError('the font'), 'The line'],
  ['the viewer itself fails', new TypeError('undefined is no page'), 'A fault'],
  ['the home page says why', 'You are offline', 'You are offline'],
])('a patient who signs reads the truth when %s', (_when, error, text) => {
  Object.assign(texts, { timeoutMessage: 'The line', generalError: 'A fault' });
  const showMessage = vi.fn();
  vi.stubGlobal('window', { parent: { showMessage, trackError() {} } });
  hostPage.explain(error);
  expect(showMessage.mock.calls).toEqual([[text]]);
});
