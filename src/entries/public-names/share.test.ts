/*
 * Checks that `share` links a service's function with its public name in both directions. The
 * private field in `Dialogs` makes a call throw if `this` is lost.
 */
import { expect, test } from 'vitest';
import { share } from './share';

class Dialogs {
  #shown: string[] = [];

  showMessage(text: string): string[] {
    this.#shown.push(text);
    return this.#shown;
  }

  showError(): string[] {
    return this.showMessage('Error');
  }
}

test('the application calls what a script has put in place of its function, and the script can call the old one', () => {
  const page: Partial<Pick<Dialogs, 'showMessage'>> = {};
  const dialogs = new Dialogs();
  share(page, dialogs, 'showMessage');
  expect(dialogs.showError()).toEqual(['Error']);

  const { showMessage } = page;
  page.showMessage = (text) => showMessage!(`${text}!`);
  expect(dialogs.showError()).toEqual(['Error', 'Error!']);

  // A value that is no function brings back the service's own function, so no `!` is added.
  page.showMessage = undefined;
  expect(dialogs.showError()).toEqual(['Error', 'Error!', 'Error']);
});
