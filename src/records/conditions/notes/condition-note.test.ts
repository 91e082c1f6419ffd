/*
 * Follows the draft of a note through three openings of its form, which share one storage.
 */
import { expect, test, vi } from 'vitest';
import { FakeStorage } from '../../../platform/storage/fake-storage';
import { fakeServices } from '../../../shell/fake-services';
import { json, StoredValue } from '../../../shell/storage/stored-value';
import { ConditionNoteViewModel, type NoteDraft } from './condition-note-view-model';

const services = fakeServices({ user: { canWrite: true } });

test('a note is still there when its page went away, and not when it was left', () => {
  const draft = new StoredValue(new FakeStorage(), 'note', json<NoteDraft>());
  const open = () => {
    const page = new EventTarget();
    // The form listens for `pagehide` on the global object. Each opening gets an event target of
    // its own there, so closing one page doesn't reach the listeners of another.
    for (const name of ['addEventListener', 'removeEventListener'] as const) vi.stubGlobal(name, page[name].bind(page));
    const note = new ConditionNoteViewModel(services, { draft, save: async () => {} });
    return Object.assign(note, { closePage: () => page.dispatchEvent(new Event('pagehide')) });
  };
  const note = open();
  note.text = 'Dizzy since Monday';
  note.closePage();
  const again = open();
  expect([again.text, again.hasUnsavedChanges()]).toEqual(['Dizzy since Monday', true]);
  again.dispose();
  // Disposing has removed the listener as well as the draft, so this event must not store the text
  // again.
  again.closePage();
  expect(open().text).toBe('');
});
