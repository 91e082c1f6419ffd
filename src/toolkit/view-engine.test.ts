// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { ViewEngine } from './view-engine';

test('a view is told that it is in front again, also when the next one was left before it came, or can’t be had', async () => {
  const engine = new ViewEngine();
  const chat = engine.define({ id: 'chat', screen: async () => ({ default: {} }) });
  // This placeholder is replaced at once, because a promise runs its executor synchronously. From
  // then on, `line.fail` rejects the promise that "search" waits for.
  const line = { fail: (_: Error) => {} };
  const file = new Promise<never>((_, reject) => {
    line.fail = reject;
  });
  engine.define({ id: 'search', screen: () => file });
  const onShow = vi.fn();
  chat.bind('afterShow', onShow);
  engine.showView('chat');
  await vi.waitFor(() => expect(onShow).toHaveBeenCalledTimes(1));
  // The screen of "search" is still pending here, so "chat" comes back without the other view ever
  // having appeared, and must still report `afterShow`.
  engine.showView('search');
  engine.showView('chat', undefined, true);
  await vi.waitFor(() => expect(onShow).toHaveBeenCalledTimes(2));
  engine.showView('search');
  line.fail(new Error('no line'));
  await vi.waitFor(() => expect(onShow).toHaveBeenCalledTimes(3));

  const onNext = vi.fn();
  const next = engine.define({ id: 'next', screen: async () => ({ default: {} }) });
  next.bind('afterShow', onNext);
  next.bindModel({});
  engine.showView('next');
  await vi.waitFor(() => expect(onNext).toHaveBeenCalledTimes(1));
  engine.showView('chat');
  engine.showView('next', 'slide:left');
  engine.showView('search');
  engine.showView('next', undefined, true);
  // Waiting for one timer lets all settled promises finish their work first. `vi.waitFor` would
  // stop as soon as the count reached 2 and could miss a surplus third call.
  await new Promise((resolve) => setTimeout(resolve));
  expect(onNext).toHaveBeenCalledTimes(2);
});

test('a view that slides in again leaves the one before in sight until it has its model, but not for long', async () => {
  const engine = new ViewEngine();
  const screen = async () => ({ default: {} });
  const [list, entry] = [engine.define({ id: 'list', screen }), engine.define({ id: 'entry', screen })];
  // Both screens are loaded beforehand, so that only the missing model of "entry" can delay the
  // change of views.
  await Promise.all([list.load(), entry.load()]);
  list.bindModel({});
  engine.showView('list');
  engine.showView('entry', 'slide:left');
  expect(engine.shown).toBe(list);
  entry.bindModel({});
  // The short timeout shows that binding the model brings the view in promptly.
  await vi.waitFor(() => expect(engine.shown).toBe(entry), { timeout: 100 });

  engine.showView('list', 'slide:left', true);
  entry.releaseModel(true);
  engine.showView('entry', 'slide:left');
  expect(engine.shown).toBe(list);
  // No model is bound this time, so the view has to appear without one, within the default timeout
  // of `waitFor`.
  await vi.waitFor(() => expect(engine.shown).toBe(entry));
});
