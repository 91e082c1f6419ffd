import { expect, test, vi } from 'vitest';
import { ViewEngine } from '../../toolkit/view-engine';
import { fakeServices } from '../fake-services';
import { wait } from '../helpers/wait';
import { Navigation } from './navigation';

test('dots stay for all that a press needs, whatever a second press finds ready', async () => {
  vi.useFakeTimers();
  const viewEngine = new ViewEngine();
  const { loader } = viewEngine;
  const navigation = new Navigation(fakeServices({ app: { viewEngine } }));
  const press = async () => {
    await navigation.guardSlowOpening(wait(500));
    await navigation.guardSlowOpening(wait(500));
  };
  void press();
  void navigation.guardSlowOpening(Promise.resolve());
  const seen: boolean[] = [];
  for (let time = 0; time < 1100; time += 50) {
    await vi.advanceTimersByTimeAsync(50);
    seen.push(loader.isVisible);
  }
  vi.useRealTimers();
  expect([seen.indexOf(true), seen.lastIndexOf(true), seen.filter(Boolean).length]).toEqual([1, 19, 19]);
});
