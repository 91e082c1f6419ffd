/*
 * Drives whole wizards without opening a real page: the tests raise the events `done`, `exit` and
 * `view_closed` on bare step objects, and then look at the context, which `StepWizard` changes in
 * place. The service mocks and the `left` counter are shared by the tests and never reset, so a
 * count of calls also includes calls from earlier tests. Nested wizards run through `WizardHost`,
 * which starts the inner one with its own context that points to the outer one.
 */
import { expect, test, vi } from 'vitest';
import { ObservableObject } from '../../toolkit';
import { fakeServices } from '../fake-services';
import { defineView } from '../navigation/view-service';
import { StepWizard } from './step-wizard';
import { WizardHost } from './wizard-host';
import type { StepEvents, StepViewModel, WizardContext, WizardStep } from './wizard-step';

const [goBack, showMessage] = [vi.fn(), vi.fn()];
/** number of views from which the user has gone back */
let left = 0;
/**
 * Each call keeps the count of that moment, so work started at 0 no longer counts as "here" once a
 * test raises `left` to 1.
 */
const rememberView = () => {
  const before = left;
  return () => left === before;
};
const services = fakeServices({ dialogs: { showMessage }, navigation: { goBack }, viewService: { rememberView } });

class Step extends ObservableObject<StepEvents> implements StepViewModel {
  load() {}
}
const viewOf = (name: string) =>
  defineView({ viewId: name, elementId: `#${name}`, screen: () => Promise.reject(new Error('nobody looks')) });

function wizardOf(...names: string[]) {
  const shown: Record<string, Step> = {};
  const wizard = new StepWizard(services);
  wizard.steps = names.map(
    (id): WizardStep => ({
      id,
      view: viewOf(id),
      create: ({ skipped }) => {
        if (skipped === id) return;
        // A step that is shown again gets a new object, which replaces the old one in `shown`.
        // Events must be raised on the current one.
        shown[id] = new Step();
        return shown[id];
      },
    }),
  );
  const ended = vi.fn();
  wizard.bind('done', ended);
  return { ended, shown, wizard };
}

test('answers are collected on the way, and a step can be skipped, redone or left', () => {
  const { ended, shown, wizard } = wizardOf('who', 'what', 'pay');
  const context: WizardContext = { skipped: 'what' };
  wizard.start(context);
  shown.who!.trigger('done', { result: { childId: 'emma' } });
  expect(context.stepElementIds).toEqual(['#who', '#pay']);
  shown.pay!.trigger('view_closed', {});
  shown.who!.trigger('done', { result: { childId: 'paul' } });
  // Going back lowered the count from 2 to 1, and showing `pay` again raised it to 2.
  expect(context).toMatchObject({ childId: 'paul', goBackSteps: 2 });
  shown.pay!.trigger('exit', {});
  expect(goBack).toHaveBeenCalledWith(2);
  shown.pay!.trigger('done', {});
  expect(ended).toHaveBeenCalledExactlyOnceWith({ result: context });
});

test('a wizard inside another counts its views there, and answers only what its own steps found out', () => {
  const inner = wizardOf('help', 'price');
  const outer = wizardOf('who');
  outer.wizard.steps.push({ id: 'inner', create: () => new WizardHost(inner.wizard) });
  const context: WizardContext = {};
  outer.wizard.start(context);
  outer.shown.who!.trigger('done', {});
  inner.shown.help!.trigger('done', {});
  expect(context.stepElementIds).toEqual(['#who', '#help', '#price']);
  inner.shown.price!.trigger('done', { result: { price: 20 } });
  // `price` reaches the outer context through `resultData`. The 3 is the outer wizard's own count:
  // `who`, `help` and `price`, without the host.
  expect(context).toMatchObject({ goBackSteps: 3, price: 20 });
  expect(outer.ended).toHaveBeenCalledOnce();
});

test('work in a run inside: a second press changes nothing, and who goes back is left alone', async () => {
  const ends: (() => void)[] = [];
  const inner = wizardOf('price');
  inner.wizard.steps.unshift({
    id: 'reading',
    worker_step: true,
    work: () => new Promise<void>((resolve) => ends.push(resolve)),
  });
  const outer = wizardOf('who', 'what');
  outer.wizard.steps.push({ id: 'inner', create: () => new WizardHost(inner.wizard) });
  const context: WizardContext = {};
  outer.wizard.start(context);
  outer.shown.who!.trigger('done', {});
  const { what } = outer.shown;
  what!.trigger('done', {});
  what!.trigger('done', {});
  expect(ends).toHaveLength(1);
  // Going back ends the block on `done` for the outer context, so the work can start a second time
  // below.
  what!.trigger('view_closed', {});
  left++;
  outer.shown.who!.trigger('done', {});
  outer.shown.what!.trigger('done', {});
  ends[0]!();
  // Lets the callbacks of the first work run. Without this wait, the next check would pass even if
  // they wrongly opened `price`.
  await new Promise((resolve) => setTimeout(resolve));
  expect(inner.shown.price).toBeUndefined();
  ends[1]!();
  await vi.waitFor(() => expect(inner.shown.price).toBeDefined());
  expect(context.stepElementIds).toEqual(['#who', '#what', '#price']);
});

test('work that fails says why, and the step before tries it again', async () => {
  const { ended, shown, wizard } = wizardOf('who');
  const offline = new Error('offline');
  const work = vi.fn().mockRejectedValueOnce(offline).mockResolvedValue(undefined);
  wizard.steps.push({ id: 'connecting', worker_step: true, work });
  wizard.start({});
  shown.who!.trigger('done', {});
  await vi.waitFor(() => expect(showMessage).toHaveBeenCalledExactlyOnceWith(offline));
  expect(ended).not.toHaveBeenCalled();
  // The failed work is no longer registered as running, so this `done` is accepted and calls
  // `work` again, which now resolves.
  shown.who!.trigger('done', {});
  await vi.waitFor(() => expect(ended).toHaveBeenCalledOnce());
});
