/*
 * Plays through the ways of leaving a form with unsaved entries, and checks when the user is held,
 * asked or let go. `leaveBy` tries one way and returns whether the form held it back. `led`
 * gathers the targets that were really reached, and `asked` the options of each question shown.
 * The cases differ in the callbacks of the form's model, such as `loading` or `holdLeaving`.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { reactive } from 'vue';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { heldBy, openedForm, waysOut } from './opened-form';

beforeEach(() => void Object.assign(texts, homeTable('en'), { _language: 'en' }));

const changed = () => ({ hasUnsavedChanges: () => true, loading: false });

test.each([
  [waysOut[0], '1 back'],
  [waysOut[1], 'messages'],
  [waysOut[2], 'signed out'],
] as const)('%s waits for an answer, is asked for once and then free', async (way, target) => {
  const { asked, leaveBy, led } = openedForm(changed());
  // The second attempt meets the open question. It is held too, but its `leave` is dropped, so
  // `led` gets the target once.
  expect([leaveBy(way), leaveBy(way)]).toEqual([true, true]);
  await vi.waitFor(() => expect(led).toEqual([target]));
  expect(asked).toEqual([expect.objectContaining({ confirmButtons: 'Leave,Stay' })]);
  expect(waysOut.map(leaveBy)).toEqual([false, false, false, false]);
});

test('whoever stays is asked again the next time, and nobody is asked while a save runs', async () => {
  const form = { ...changed(), loading: true };
  const { asked, leaveBy, led } = openedForm(form, false);
  expect(leaveBy('one step back')).toBe(true);
  expect(asked).toEqual([]);
  // The form is a plain object, so Vue doesn't notice this change and the step held during the
  // save isn't resumed.
  form.loading = false;
  leaveBy('one step back');
  // Lets the refusal be handled, which clears the open question. Without this pause, the next
  // attempt would open no second one.
  await Promise.resolve();
  leaveBy('one step back');
  expect([asked.length, led]).toEqual([2, []]);
});

test.each([
  ['saved', false, ['messages'], []],
  ['saved, and the form is left', 'left', ['1 back', 'messages'], []],
  ['not saved', true, ['messages'], [expect.objectContaining({ confirmButtons: 'Leave,Stay' })]],
])('what is pressed while a save runs follows when it has ended: %s', async (_end, isChanged, ways, questions) => {
  const form = reactive({ hasUnsavedChanges: () => state.isChanged, loading: true });
  const state = { isChanged: true };
  const { asked, leaveBy, led, viewService } = openedForm(form);
  // Both steps are held, but the later one replaces the earlier, so only "messages" follows the
  // save.
  expect([leaveBy('one step back'), leaveBy('another section')]).toEqual([true, true]);
  // 'left' counts as changed as well. That no question follows then shows that leaving has given
  // the changes up.
  state.isChanged = Boolean(isChanged);
  if (isChanged === 'left') viewService.leave(form);
  form.loading = false;
  await vi.waitFor(() => expect(led).toEqual(ways));
  expect(asked).toEqual(questions);
});

test('a question ends with its form, and what a phone still shows of it leads nowhere', async () => {
  const { asked, leaveBy, led, viewService } = openedForm(changed());
  leaveBy('another section');
  viewService.closeView('form');
  expect(asked[0]!.signal!.aborted).toBe(true);
  await new Promise((resolve) => setTimeout(resolve));
  expect(led).toEqual([]);
});

test('a view that saves first goes on when it has, and isn’t held once its changes are given up', () => {
  const saves: (() => void)[] = [];
  // `push` returns the new length, so this model holds each attempt and collects its `leave`.
  const form = { ...changed(), holdLeaving: (leave: () => void) => saves.push(leave) > 0, stepsBack: 3 };
  const { asked, leaveBy, led, viewService } = openedForm(form);
  expect([leaveBy('one step back'), leaveBy('another section')]).toEqual([true, true]);
  for (const leave of saves) leave();
  expect([led, asked]).toEqual([['3 back', 'messages'], []]);
  viewService.unsavedChangesOf(form).discardChanges();
  expect(viewService.replaceBackView({ oldView: '#form', newView: '#list' })).toEqual({ steps: 3 });
});

test('what goes on beside other views holds only the end of the application', () => {
  const ends: (() => void)[] = [];
  const call = { holdEnd: (leave: () => void) => ends.push(leave) > 0 };
  expect(heldBy(call)).toEqual(['the end of the session']);
  expect(ends).toHaveLength(1);
});
