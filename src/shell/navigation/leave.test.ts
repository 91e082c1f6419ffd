/*
 * Checks which views stay open after late, repeated or nested requests to leave, and whether a
 * late answer may still lead the user on. `session` runs a real `ViewService`, `SectionService`
 * and `NavigationState` on fake surroundings, whose stubs pass each step straight on to these
 * services. The stack of views lives in `hashStates`, which the services change and the tests read
 * back as text. Some tests also write to it directly, to move the user without the services taking
 * part.
 */
import { expect, test } from 'vitest';
import { ObservableObject, ViewModel } from '../../toolkit';
import { ViewEngine } from '../../toolkit/view-engine';
import { fakeServices } from '../fake-services';
import { NavigationState } from './navigation-state';
import type { BackStep } from './section-history';
import { SectionService } from './section-service';
import { ViewService } from './view-service';

class Events extends ObservableObject {}

class Model extends ViewModel {}

class Screen {
  declare $props: { vm: Model };
}

/** Creates a session in which the views of `open` lie on top of each other, the last one in front. */
function session(open: string) {
  const ids = open.split(' ');
  const navigationState = new NavigationState('A');
  // "list form" becomes `['#list', '#form']`, so the end of the array is the view in front.
  navigationState.hashStates.A = ids.map((id) => `#${id}`);
  navigationState.sectionStack.push('A');
  const steps: number[] = [];
  const services = fakeServices({
    activeProfileService: { keepFor() {} },
    app: {
      viewEngine: new ViewEngine(),
      // Computed on each call, so that the view follows the stack after every step. `slice(1)`
      // turns "#form" into the id "form".
      view: () => ({ id: navigationState.hashStates[navigationState.historySection]!.at(-1)!.slice(1) }) as never,
    },
    moduleService: Object.assign(new Events(), {
      navigateBack: (step: BackStep) => services.viewService.onNavigateBack(step),
      replaceBackView: () => undefined,
    }) as never,
    navigation: {
      goBack: (by) => {
        // Recorded before the step is carried out. One step by 2 gives `[2]`, while two single
        // steps would give `[1, 1]`.
        steps.push(by);
        services.sectionService.goBack(by);
      },
      navigate: (address) => services.sectionService.pushHashState(address),
    },
    navigationState,
    page: { sections: ['A'], defaultSection: 'A', hash: () => '' },
    user: {},
  });
  // Both services take `services` itself, so they can only be added once it exists. The callbacks
  // above look them up when they are called, not when they are defined.
  services.sectionService = new SectionService(services);
  services.viewService = new ViewService(services);
  const screen = async () => ({ default: Screen });
  // "left" gets a model and a view but no hash, so it is known to the service without being open.
  const models = new Map([...ids, 'left'].map((id) => [id, new Model()]));
  for (const [viewId, model] of models) {
    // Only "call" is persistent, which lets the tests cover a view that keeps its model after it
    // is closed.
    const view = { viewId, elementId: `#${viewId}`, screen, isPersistent: viewId === 'call' };
    services.viewService.registerViews([view]);
    services.viewService.bindView(view, model);
  }
  const rest = () => navigationState.hashStates.A!.map((hash) => hash.slice(1)).join(' ');
  return { models, rest, steps, ...services };
}

/** Returns the views that stay open (`rest`), and the number of views that each step back has closed (`steps`). */
function leave(open: string, leaving: string, count?: number) {
  const { models, rest, steps, viewService } = session(open);
  // Reports directly that "left" was closed. This bypasses `navigation.goBack`, so it adds nothing
  // to `steps`.
  viewService.onNavigateBack({ oldView: '#left', newView: '#list' });
  // The requests follow each other without waiting, so in "form form" the second one comes right
  // after the first and must not close "search" as well.
  for (const id of leaving.split(' ')) viewService.leave(models.get(id)!, count);
  return { rest: rest(), steps };
}

// A view that is covered by a call is taken out from under it without a step back: "list form
// call" becomes "list call" and `steps` stays empty, because a step would have closed the call
// instead. If nothing would remain below, as in "form call", the stack isn't changed.
test.each<[string, Parameters<typeof leave>, string, number[]]>([
  ['the view in front', ['list form', 'form'], 'list', [1]],
  ['two steps at once', ['list search form', 'form', 2], 'list', [2]],
  ['asked for twice', ['list search form', 'form form'], 'list search', [1]],
  ['a view that outlasts its step back, asked for twice', ['list thread call', 'call call'], 'list thread', [1]],
  ['the user has left it already', ['list thread', 'left'], 'list thread', []],
  ['a call lies over it', ['list form call', 'form'], 'list call', []],
  ['a call lies over both steps', ['list search form call', 'form', 2], 'list call', []],
  ['there is nothing below', ['form call', 'form'], 'form call', []],
])('a late step back: %s', (_case, given, rest, steps) => {
  expect(leave(...given)).toEqual({ rest, steps });
});

test.each([
  ['something else lies over that', false, 'list thread picture'],
  ['the same is a way back to it', true, 'list picture'],
])('a view that is opened again from the one above it: %s', (_rule, isSame, expected) => {
  // With a new model, "picture" moves from the middle to the front and "thread" stays below it.
  // With the model it already has, the views above it are closed.
  const { models, rest, viewService } = session('list picture thread');
  viewService.navigateToView('picture', isSame ? models.get('picture')! : new Model());
  expect(rest()).toBe(expected);
  // Removing the older entry of "picture" must not unbind the one that is now shown.
  expect(viewService.isBound('picture')).toBe(true);
});

test.each([
  ['which nobody sees any more', 1],
  ['which the form closes with itself', 2],
])('from a form back past its chooser, %s since it has opened again over the form', (_case, steps) => {
  const { models, rest, viewService } = session('list message chooser form thread');
  const chooser = new Model();
  // The new model moves the chooser to the front: "list message form thread chooser". Leaving the
  // chooser and the thread then gives "list message form".
  viewService.navigateToView('chooser', chooser);
  for (const above of [chooser, models.get('thread')!]) viewService.leave(above);
  // The chooser is no longer below the form, so even a count of 2 may close only the form.
  // Counting blindly would close "message" too.
  viewService.leave(models.get('form')!, steps);
  expect(rest()).toBe('list message');
});

type Session = ReturnType<typeof session>;

// Each case changes one thing after the view was remembered: the stack, the bound model or the
// current section. A change in any of them is enough to make the answer too late.
test.each<[string, (page: Session) => unknown, boolean]>([
  ['waits', () => {}, true],
  ['has gone back', ({ sectionService }) => sectionService.goBack(1), false],
  ['has a call', ({ navigationState }) => navigationState.hashStates.A!.push('#call'), false],
  ['sees another doctor there', ({ viewService }) => viewService.bindView('doctor', new Model()), false],
  ['has pressed another tab', ({ sectionService }) => Object.assign(sectionService, { currentSection: 'B' }), false],
])('an answer comes late, and the user %s', (_case, act, expected) => {
  const page = session('list doctor');
  // Has to be called before `act`, because it captures the place with which `isHere` compares
  // later.
  const isHere = page.viewService.rememberView();
  act(page);
  expect(isHere()).toBe(expected);
});

test('who has gone back from a view that keeps its model isn’t led on', () => {
  const { navigationState, viewService } = session('list call');
  const isHere = viewService.rememberView();
  // The model of "call" stays bound here, so comparing models alone would wrongly report that the
  // user is still there.
  navigationState.hashStates.A = ['#list'];
  expect(isHere()).toBe(false);
});

test('a link that leads on while its section opens is followed', () => {
  const { navigationState, sectionService, viewService } = session('list');
  // The section changes before its history does. The view is remembered between the two, and the
  // arrival of "#left" in section B counts as the same visit, not as the user moving away.
  sectionService.currentSection = 'B';
  const isHere = viewService.rememberView();
  navigationState.hashStates.B = ['#left'];
  navigationState.historySection = 'B';
  expect(isHere()).toBe(true);
});
