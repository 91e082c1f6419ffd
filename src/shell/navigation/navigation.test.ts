// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ViewEngine } from '../../toolkit/view-engine';
import { fakeServices } from '../fake-services';
import { wait } from '../helpers/wait';
import { Navigation } from './navigation';

// With fake timers, `wait(500)` ends at an exact step of the simulated clock, so the samples below
// are repeatable.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function page() {
  const viewEngine = new ViewEngine();
  const navigation = new Navigation(fakeServices({ app: { viewEngine } }));
  // The loader belongs to the view engine, so the tests see the dots for slow screens and for
  // guarded promises in one place.
  return { loader: viewEngine.loader, navigation, viewEngine };
}

test('dots stay for all that a press needs, whatever a second press finds ready', async () => {
  const { loader, navigation } = page();
  const press = async () => {
    await navigation.guardSlowOpening(wait(500));
    await navigation.guardSlowOpening(wait(500));
  };
  void press();
  // This promise is ready at once, but it must not end the dots of the press that is still
  // waiting.
  void navigation.guardSlowOpening(Promise.resolve());
  const seen: boolean[] = [];
  for (let time = 0; time < 1100; time += 50) {
    await vi.advanceTimersByTimeAsync(50);
    seen.push(loader.isVisible);
  }
  // Sample `i` is taken at `(i + 1) * 50` ms. The dots show from 100 ms (index 1) to 1000 ms
  // (index 19), and 19 visible samples mean no gap between the two waits.
  expect([seen.indexOf(true), seen.lastIndexOf(true), seen.filter(Boolean).length]).toEqual([1, 19, 19]);
});

test('dots end when the user turns back to what is shown, and stay for a screen whose file is on its way', async () => {
  const { loader, navigation, viewEngine } = page();
  viewEngine.define({ id: 'messages', screen: async () => ({ default: {} }) });
  viewEngine.define({ id: 'profile', screen: () => wait(500).then(() => ({ default: {} })) });
  const seen: boolean[] = [];
  const look = async (time: number) => {
    await vi.advanceTimersByTimeAsync(time);
    seen.push(loader.isVisible);
  };
  viewEngine.showView('messages');
  await look(150);
  // Never settles, so only showing "messages" again can end the dots.
  void navigation.guardSlowOpening(new Promise(() => {}));
  await look(150);
  viewEngine.showView('messages');
  await look(150);

  viewEngine.showView('profile');
  // Simulates a second press on the tab, for which nothing has to be loaded any more.
  void navigation.guardSlowOpening(Promise.resolve());
  await look(150);
  await look(500);
  // The samples are at 150, 300, 450, 600 and 1100 ms. The profile is requested at 450 ms and its
  // file arrives at 950 ms, between the last two.
  expect(seen).toEqual([false, true, false, true, false]);
});
