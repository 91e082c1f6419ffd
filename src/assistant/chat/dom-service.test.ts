/*
 * Plays the user's part in conversations of a DomService: a test asks something, answers through
 * the chat itself without rendering a control, and then compares the bubbles. A question is left
 * without `await` until it is answered, since its promise would otherwise block the test. Timers
 * are simulated, so typing delays pass when a test advances the clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { isGoingBack } from './chat';
import { DomService } from './dom-service';

// The months count from 0, so this is 1 June 2026. The test of birth years depends on that year.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 5, 1) }));
afterEach(() => void vi.useRealTimers());

/**
 * The tests share this mock and nothing here resets it, so a message shown by an earlier test can
 * upset the count in the test of written answers.
 */
const showMessage = vi.fn();
const newChat = () => new DomService(fakeServices({ dialogs: { showMessage } }));
const said = (chat: DomService) => chat.groups.map(({ side, rows }) => [side, ...rows.map(({ text }) => text)]);

test('bubbles of one side stand together, and the bot types before it speaks', async () => {
  const chat = newChat();
  await chat.botBubble('Hello');
  const second = chat.botBubble('How are you?', 300);
  expect([chat.isTyping, said(chat)]).toEqual([true, [['bot', 'Hello']]]);
  await vi.advanceTimersByTimeAsync(300);
  await second;
  await chat.userBubble('Well');
  await chat.botBubble(Promise.resolve({ text: 'Fine' }));
  // The reason of a failure is said like a normal text, and the promise still rejects with it. An
  // object without a text, as in the next step, adds no bubble.
  await expect(chat.botBubble(Promise.reject('No line'))).rejects.toBe('No line');
  await chat.botBubble(Promise.resolve({ conditions: [] }));
  expect([chat.isTyping, said(chat)]).toEqual([
    false,
    [
      ['bot', 'Hello', 'How are you?'],
      ['client', 'Well'],
      ['bot', 'Fine', 'No line'],
    ],
  ]);
});

test.each([
  ['a text', ['Yes', 'No'], true, ['client', 'No']],
  ['nothing without an echo', ['Yes', 'No'], false, undefined],
  ['a choice that is kept', ['Yes', { text: 'No', keep: true }], false, ['client', 'No']],
  ['nothing of one that is not', ['Yes', { text: 'No', keep: false }], true, undefined],
])('a pressed button says %s', async (_name, choices, doesEcho, echo) => {
  const chat = newChat();
  const answer = chat.createSelectButtons(choices, doesEcho);
  chat.answer(2);
  // The first answer has used up the question, so this one changes nothing.
  chat.answer(1);
  expect(await answer).toBe(2);
  expect([chat.widget, said(chat)[0]]).toEqual([undefined, echo]);
});

test('suggestions are parted into those that apply and the others', async () => {
  const chat = newChat();
  const suggestions = [{ name: 'Fever', cuis: ['a'] }, { name: 'Cough' }];
  const some = chat.askMultiChoice(suggestions);
  // Answers hold indexes from 0, but `res` counts from 1: index 1 is Cough with `res` 2.
  chat.answer([1]);
  expect(await some).toEqual({
    positive: [{ name: 'Cough', res: 2 }],
    negative: [{ name: 'Fever', cuis: ['a'], res: 1 }],
  });
  const none = chat.askAdditionalSymptoms(suggestions);
  chat.answer([]);
  await none;
  expect(said(chat)).toEqual([['client', 'Cough', 'None of these']]);
});

test('taking an answer back removes the last two questions, and does nothing while nobody waits', async () => {
  const chat = newChat();
  chat.onUndo();
  for (const index of [0, 1, 2]) {
    chat.setQuestionIndex(index);
    await chat.botBubble(`Question ${index}`);
    if (index < 2) await chat.userBubble(`Answer ${index}`);
  }
  // The `catch` is attached before the undo, so the rejection is handled, and it turns the reason
  // into true.
  const refused = chat.createTextInputPersistent().catch(isGoingBack);
  chat.onUndo();
  chat.onUndo();
  expect(await refused).toBe(true);
  // Drops the rows of questions 2 and 1, so only question 0 with its answer remains.
  chat.removeQuestion(2);
  expect([chat.isWriting, said(chat)]).toEqual([
    false,
    [
      ['bot', 'Question 0'],
      ['client', 'Answer 0'],
    ],
  ]);
});

test('years of birth: those of living people, also of babies', async () => {
  const chat = newChat();
  const year = chat.readYear();
  for (const entry of ['', '1900', '2027', '2e3', '2026']) {
    // Lets readYear handle the previous entry and ask again; without this pause the next answer
    // would find no open question and be lost.
    await vi.advanceTimersByTimeAsync(0);
    chat.answer(entry);
  }
  expect(await year).toBe(2026);
  expect(said(chat)).toEqual([
    [
      'bot',
      'Enter a valid year of birth',
      'The year 1900 is invalid.',
      'The year 2027 is invalid.',
      'The year 2e3 is invalid.',
    ],
    ['client', '2026'],
  ]);
});

test('a written answer is needed, and a second press sends nothing', async () => {
  const chat = newChat();
  const answer = chat.createTextInputPersistent();
  chat.sendText();
  expect(showMessage).toHaveBeenCalledExactlyOnceWith('Please enter answer text');
  chat.text = ' <b>well</b>';
  chat.sendText();
  // The box is empty by now, but no warning follows, because the chat no longer waits for an
  // answer.
  chat.sendText();
  expect(await answer).toEqual({ text: ' <b>well</b>' });
  expect([chat.text, chat.isWriting, showMessage.mock.calls.length]).toEqual(['', true, 1]);
});

test('what belongs to a conversation that was cleared never comes', async () => {
  const chat = newChat();
  const late = vi.fn();
  void chat.botBubble('Late', 300).then(late);
  void chat.createSelectButtons(['Yes']).then(late);
  // The delayed bubble notices after its pause that the run has changed, and then stays pending
  // forever.
  chat.clearChat();
  chat.answer(1);
  await vi.advanceTimersByTimeAsync(1000);
  expect([late.mock.calls, said(chat), chat.isTyping]).toEqual([[], [], false]);
});

test('a conversation that is left stays as it is while its view closes, and takes no answer', async () => {
  const chat = newChat();
  const late = vi.fn();
  chat.addText('How are you?', 'bot');
  void chat.createSelectButtons(['Well']).then(late);
  chat.endRun();
  chat.answer(1);
  await vi.advanceTimersByTimeAsync(1000);
  expect([late.mock.calls, said(chat)]).toEqual([[], [['bot', 'How are you?']]]);
});
