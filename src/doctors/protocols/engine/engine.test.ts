/*
 * Runs protocol code, given as strings, through a real view model and checks what it returns, what
 * gets recorded and which messages appear. `open` builds that view model around one small protocol
 * and hands out the mocks behind it, so a test sets their answers first, acts, and then inspects
 * their calls. The tests of texts need no view model and call `localsOf` directly. The interface
 * language, the console spies and the clock are shared by the tests, so whatever changes them has
 * to be set or put back around each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { computed, nextTick } from 'vue';
import { calendar, texts } from '../../../localization';
import { fakeServices } from '../../../shell/fake-services';
import type { BaseProtocolService } from '../base-protocol-service';
import type { InstalledProtocol, ProtocolComponent } from '../model/installed-protocol';
import { BaseShowProtocolViewModel } from './base-show-protocol-view-model';
import { localsOf } from './component-code';

// Language is read when texts and components are looked up, so it must be set before `open` or
// `localsOf` runs.
beforeEach(() => {
  texts._language = 'de';
});
afterEach(() => vi.restoreAllMocks());

/**
 * Not a bundle, so the first export is used and the class needs no name that matches the
 * component. The constructor takes its arguments in the order in which `createExpressions` passes
 * them on.
 */
const DIARY = `exports.default = class {
  constructor(protocol, locals, vm) { Object.assign(this, { protocol, locals, vm }) }
  text() { return this.locals.current.hello + ' ' + this.protocol.clientItems.length }
  title() { return 'own title' }
  func(name) { return this.locals.current.hello + ' ' + name }
  broken() { throw new Error('broken') }
  both(items, source) { return [...items, { type: 'note', source }] }
}`;

/**
 * `component` is spread last and can therefore replace the id or the code of `diary`. The two
 * recorded items give the 2 in "Hallo 2", and `f1` is the only form that a "remove" action can
 * find.
 */
function open(component: Partial<ProtocolComponent>, more: ProtocolComponent[] = []) {
  const protocol = {
    _id: 'p1',
    protocolKey: 'back',
    clientItems: [
      { id: 'f1', type: 'form' },
      { id: 'd1', type: 'data' },
    ],
    meta: { components: [{ componentId: 'diary', expressions: DIARY, ...component }, ...more] },
  } as InstalledProtocol;
  const recordItems = vi.fn(async (_id: string, _items: object[]) => {});
  const removeProtocol = vi.fn(async () => {});
  // The answer to a question is no unless a test sets another one.
  const [showConfirm, showMessage] = [vi.fn(async (_question: string) => false), vi.fn()];
  // Read again at each `getId` call, so a test can switch the person while something is being
  // stored.
  const state = { person: 'martha' };
  const services = fakeServices({
    activeProfileService: { getId: () => state.person },
    dialogs: { showConfirm, showMessage },
    navigation: { guardSlowPromise: async (work) => void (await work) },
    profileService: { lastKnown: (userId) => ({ userId }) },
    site: { root: 'https://care.example' },
  });
  const service = { recordItems, removeProtocol } as Partial<BaseProtocolService> as BaseProtocolService;
  // The key `default` isn't a two-letter code, so `localsOf` skips it without running its script.
  const locals = localsOf({ de: "exports.default = { hello: 'Hallo' }", default: 'none' });
  const vm = new BaseShowProtocolViewModel(service, services, protocol, locals);
  return { recordItems, removeProtocol, showConfirm, showMessage, state, vm };
}

test.each([
  ['stays', false, 0],
  ['goes', true, 1],
])('an app with all that is recorded in it %s as the patient says', async (_what, isSure, removals) => {
  const { removeProtocol, showConfirm, vm } = open({});
  showConfirm.mockResolvedValueOnce(isSure);
  vm.onProtocolAction(vm.getProtocolActions()[0]!);
  await vi.waitFor(() => expect(showConfirm.mock.lastCall?.[0]).toContain('recorded in it will be lost'));
  // The question counts as asked before its answer is handled. This extra turn lets the code after
  // the answer run before removals are counted.
  await Promise.resolve();
  expect(removeProtocol).toHaveBeenCalledTimes(removals);
});

test.each<[string, Record<string, string>, string | undefined]>([
  ['the user’s', { en: "exports.default = { a: 'en' }", de: "exports.default = { a: 'de' }" }, 'de'],
  [
    'English in place of a missing one',
    { bg: "exports.default = { a: 'bg' }", en: "exports.default = { a: 'en' }" },
    'en',
  ],
  ['the first of others', { bg: "exports.default = { a: 'bg' }", default: 'x(' }, 'bg'],
  ['a bundle', { de: "require=(n) => ({ 1: { default: { a: 'module' } } })[n]" }, 'module'],
  ['a language whose code fails does without', { de: 'x(', en: "exports.default = { a: 'en' }" }, 'en'],
  ['nothing', {}, undefined],
])('texts: %s', (_, codes, a) => {
  // Silences the syntax error of `x(` under `de`, which `localsOf` logs before it goes on with
  // English. Under `default` the same string is never compiled.
  vi.spyOn(console, 'error').mockReturnValue();
  expect(localsOf(codes).current.a).toBe(a);
});

test('a binding takes data, a selector or the component’s code, in this order', () => {
  const { vm } = open({
    meta: {
      bindings: [
        { type: 'fixed', data: 'as it is', selector: '1 +' },
        { type: 'forms', data: false, selector: "clientItems.filter(({ type }) => type === 'form').length" },
        { type: 'named', expression: 'title' },
        { type: 'wrong', selector: 'nobody.knows' },
      ],
    },
  });
  vi.spyOn(console, 'error').mockReturnValue();
  const read = (path: string) => vm.getText(path);
  // `fixed` has data, so its incomplete selector is never compiled. The data of `forms` is false,
  // which counts as none, so its selector runs and finds 1 form among 2 items. `title` has no
  // binding, so the name itself selects the function.
  expect(['diary', 'diary.fixed', 'diary.forms', 'diary.named', 'diary.title'].map(read)).toEqual([
    'Hallo 2',
    'as it is',
    1,
    'own title',
    'own title',
  ]);
  expect(['diary.wrong', 'diary.broken', 'diary.missing', 'nobody'].map(read)).toEqual(['', '', '', '']);
  // The function is called on its own here, yet its code needs `this.locals`, so it must stay
  // bound to the component's object.
  expect((vm.getFunc('diary') as (name: string) => string)('Ida')).toBe('Hallo Ida');
  expect([vm.getBoolean('nobody'), vm.getObj('nobody'), (vm.getFunc('nobody') as () => void)()]).toEqual([
    false,
    undefined,
    undefined,
  ]);
});

// The first `diary` is for English only and is passed over in German. The second has an empty
// list, which means all languages.
test('the code follows the record, and a component can be for one language', () => {
  const { vm } = open({ languages: ['en'] }, [{ componentId: 'diary', expressions: DIARY, languages: [] }]);
  expect(vm.getText('diary')).toBe('Hallo 2');
  vm.changeProtocol({ ...vm.protocol, clientItems: [] });
  expect(vm.getText('diary')).toBe('Hallo 0');
});

// Module 3 throws, which ends the bundle after two modules. The id `diary` becomes the class name
// `Diary` and matches module 2, while `plan` becomes `Plan` and matches none.
test('a bundle has one class for each component', () => {
  const expressions = `require=(n) => {
    if (n > 2) throw new Error('no module')
    return { default: n === 1 ? class Other {} : class Diary { text() { return 'found' } } }
  }`;
  expect(open({ expressions }).vm.getText('diary')).toBe('found');
  const log = vi.spyOn(console, 'error').mockReturnValue();
  expect(open({ expressions, componentId: 'plan' }).vm.getText('plan')).toBe('');
  expect(String(log.mock.lastCall![0])).toContain('Classs with name Plan not exported as default');
});

test('actions run in order; what they answer is recorded, and then a component starts', async () => {
  const start = vi.fn();
  const { recordItems, vm } = open({});
  vm.addStartable('plan', { start });
  const items = [{ type: 'form', id: 'f2' }];
  await vm.recordData({
    componentId: 'diary',
    items,
    source: 'intake',
    actions: [
      { type: 'custom', data: { mood: 3, type: 'mood' } },
      { type: 'remove', items: ['form'] },
      { type: 'startComponent', component: 'plan' },
      { type: 'copy' },
      { type: 'expression', expression: 'both' },
      { type: 'load' },
    ],
  });
  // The own type of `data`, "mood", gives way to "custom". The type "form" becomes the id `f1` of
  // the recorded form; the new `f2` isn't affected. `items` appears twice, once from "copy" and
  // once from `both`, which adds the note. The third argument, the person's id, is left out of
  // this comparison.
  expect(recordItems.mock.calls.map(([id, recorded]) => [id, recorded])).toEqual([
    [
      'p1',
      [
        { mood: 3, type: 'custom' },
        { type: 'remove', items: ['f1'] },
        ...items,
        ...items,
        { type: 'note', source: 'intake' },
      ],
    ],
  ]);
  expect(start).toHaveBeenCalledOnce();
});

test('what couldn’t be recorded is said, and nothing starts', async () => {
  const start = vi.fn();
  const { recordItems, showMessage, vm } = open({});
  vm.addStartable('plan', { start });
  recordItems.mockRejectedValueOnce('offline');
  await vm.recordData({ componentId: 'diary', actions: [{ type: 'startComponent', component: 'plan' }] });
  expect(showMessage).toHaveBeenCalledWith('offline');
  expect(start).not.toHaveBeenCalled();
});

test('code that writes elsewhere runs once for what is entered, and what it leaves for later follows the record', async () => {
  const steps: string[] = [];
  // Code compiled from a string sees global variables but not those of this test, so the list has
  // to be global.
  Object.assign(globalThis, { steps });
  const expressions = `exports.default = class {
    keep(items) { steps.push('code'); return [...items, (record) => { steps.push('vital sign of ' + record.userId) }] }
  }`;
  const { recordItems, showMessage, state, vm } = open({ expressions });
  recordItems.mockImplementation(async () => void steps.push('record'));
  // Builds new objects at each call, so a repeated entry can be recognised only by its content.
  const save = (systolic: number) =>
    vm.recordData({
      componentId: 'diary',
      actions: [{ type: 'expression', expression: 'keep' }],
      items: [{ type: 'data', systolic }],
    });
  recordItems.mockRejectedValueOnce('offline');
  // `splice(0)` empties the list while reading it, so each line shows the steps of one save. The
  // failed attempt runs the code but not the function left for later. The retry reuses the code's
  // result, and after a success the same entry counts as a new one.
  expect([await save(163), steps.splice(0)]).toEqual([false, ['code']]);
  expect([await save(163), steps.splice(0)]).toEqual([true, ['record', 'vital sign of martha']]);
  expect([await save(163), steps.splice(0)]).toEqual([true, ['code', 'record', 'vital sign of martha']]);
  // The function that the code left for later isn't among the recorded items.
  expect(recordItems.mock.lastCall![1]).toEqual([{ type: 'data', systolic: 163 }]);

  // The vital sign belongs to the person who was shown when it was entered, even if another person is shown when it is
  // stored.
  recordItems.mockImplementation(async () => {
    state.person = 'sofie';
  });
  expect([await save(120), steps.splice(0)]).toEqual([true, ['code', 'vital sign of martha']]);
  expect(showMessage).toHaveBeenCalledOnce();
});

/**
 * Both versions do the same under different function names, so the name alone shows whose code is
 * running.
 */
const version = (name: string): Partial<ProtocolComponent> => ({
  expressions: `exports.default = class { ${name}(items) { return items } }`,
  meta: { actions: [{ type: 'expression', expression: name }] },
});

test('an app that gets a new version while it is open goes on with its own; what it can’t record is said', async () => {
  const { recordItems, showMessage, vm } = open(version('keep'));
  const items = [{ type: 'data', systolic: 163 }];
  const { componentId } = vm.getComponent('diary')!;
  const save = () => vm.recordData({ componentId, items, actions: vm.getComponent('diary')!.meta!.actions });
  vm.changeProtocol({
    ...vm.protocol,
    meta: { ...vm.protocol.meta, components: [{ componentId, ...version('store') }] },
  });
  // The actions are read after the change and still name `keep`, so definition and code stay
  // together as they were at opening.
  expect([await save(), recordItems.mock.calls]).toEqual([true, [['p1', items, 'martha']]]);
  // `store` exists only in the new version, so nothing more is recorded: the count of calls stays
  // at 1 and one message appears.
  const isRecorded = await vm.recordData({ componentId, items, actions: version('store').meta!.actions });
  expect([isRecorded, recordItems.mock.calls.length, showMessage.mock.calls.length]).toEqual([false, 1, 1]);
});

test('an app that is open over midnight knows the new day', async () => {
  vi.useFakeTimers({ now: new Date('2026-03-01T22:00:00Z') });
  calendar.update();
  const isToday = 'clientItems.some((item) => new Date(item.dateCreated).toDateString() === new Date().toDateString())';
  const { vm } = open({ meta: { bindings: [{ type: 'done', selector: isToday }] } });
  vm.changeProtocol({ ...vm.protocol, clientItems: [{ type: 'custom', dateCreated: new Date().toISOString() }] });
  // A computed value is cached, and `Date` doesn't notify Vue. The first one reads `clientItems`
  // only to depend on the protocol, then returns the day, so it can change from 1 to 2 only if the
  // new day invalidates the protocol too.
  const drawn = [
    computed(() => [vm.protocol.clientItems, new Date().getDate()][1]),
    computed(() => vm.getBoolean('diary.done')),
  ];
  expect(drawn.map(({ value }) => value)).toEqual([1, true]);
  vi.setSystemTime(new Date('2026-03-02T07:00:00Z'));
  // Moving the clock alone recomputes nothing; this call announces the new day.
  calendar.update();
  await nextTick();
  expect(drawn.map(({ value }) => value)).toEqual([2, false]);
  vm.dispose();
  // Restoring mocks doesn't bring back the real clock, so later tests depend on this line.
  vi.useRealTimers();
});
