// @vitest-environment happy-dom

import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { createApp, type FunctionalComponent, h, nextTick } from 'vue';
import { translatePage } from '../../../tests/support/translate-page';
import { ObservableObject } from '../../toolkit';
import { role, roles } from '../roles';
import { readBindings } from './bindings';
import { compileMarkup } from './compile-markup';
import MarkupView from './MarkupView.vue';
import { renderMarkup } from './render-markup';

/**
 * View model that most tests share when `show` gets none. The tags in `name` prove that texts are
 * escaped. `note` is missing from the doctors, so markup inside a list finds it only by going on
 * to the view model.
 */
class DoctorModel extends ObservableObject {
  name = 'Anna <b>Weber</b>';
  isFull = false;
  prepaymentInfo = { followupDays: 3 };
  doctors = [{ name: 'Eva' }, { name: 'Otto', isNew: true }];
  tags = ['new', 'near'];
  note = 'old';
  saved: unknown[] = [];
  /**
   * Reads `this`, so it works only if the scope binds functions to their owner. `name` has 17
   * characters, tags included, which gives "intro of 17" in the table below.
   */
  getText(id: string) {
    return `${id} of ${this.name.length}`;
  }
  getNote() {
    return this.note.toUpperCase();
  }
  getTitle(doctor: { name: string }) {
    return `Dr. ${doctor.name}`;
  }
  /**
   * Keeps what the handler got as `data`: the list item for a control inside a `source` list,
   * otherwise the view model.
   */
  save(event: { data: unknown }) {
    this.saved.push(event.data);
  }
}

/**
 * Pages that `show` has mounted. `splice(0)` empties the list while it is read, so that no page is
 * unmounted a second time after a later test.
 */
const pages: { unmount(): void }[] = [];
/**
 * Mounts markup and returns its element at once, before widgets that load asynchronously have
 * appeared. Tests with a `data-role` therefore poll before they look at the result. Passing
 * `undefined` for `vm` still gives a `DoctorModel`.
 */
function show(markup: string, vm: object = new DoctorModel(), data?: object) {
  const element = document.createElement('div');
  document.body.append(element);
  const page = createApp(MarkupView, { markup, vm, data });
  page.mount(element);
  pages.push(page);
  return element;
}
afterEach(() => {
  for (const page of pages.splice(0)) page.unmount();
  vi.unstubAllGlobals();
});
/**
 * Drops the comments that Vue leaves as placeholders and the `own-text` tags, but keeps the text
 * inside those tags. The comment pattern is lazy, because a greedy one would also swallow the
 * markup between two comments.
 */
const drawnBy = (element: Element) => element.innerHTML.replace(/<!--.*?-->|<\/?own-text>/g, '');

// Values stay source text, in the order they were written. A comma inside quotes or braces belongs
// to the value: the first row gives two pairs, although its text contains two commas.
test.each([
  [
    "text: getText('a.b, {c}'),visible:isOpen",
    [
      ['text', "getText('a.b, {c}')"],
      ['visible', 'isOpen'],
    ],
  ],
  [
    'events: { change: save, blur: $ms.execute }, disabled: isFull',
    [
      ['events', '{ change: save, blur: $ms.execute }'],
      ['disabled', 'isFull'],
    ],
  ],
])('%s', (text, bindings) => {
  expect(readBindings(text)).toEqual(bindings);
});

describe('draws', () => {
  // Some rows depend on how names are found. `getTitle` isn't in a doctor, so it comes from the
  // view model, yet it is called with the doctor: "Dr. Eva". `Math` is taken from the page,
  // because its name begins with a capital letter. `status`, `location` and `localStorage` are
  // window properties too, but during rendering the scope claims such names and returns undefined,
  // so nothing is drawn.
  test.each([
    ['<i data-bind="text: prepaymentInfo.followupDays"></i> days', '<i>3</i> days'],
    ['<i data-bind="text: name"></i>', '<i>Anna &lt;b&gt;Weber&lt;/b&gt;</i>'],
    ['<i data-bind="text: missing.step">old</i>', '<i></i>'],
    ['<i data-bind="text: getNote"></i>', '<i>OLD</i>'],
    ['<p data-bind="source: doctors"><i data-bind="text: getTitle"></i></p>', '<p><i>Dr. Eva</i><i>Dr. Otto</i></p>'],
    ['<i data-bind="text: getText(\'intro\')"></i>', '<i>intro of 17</i>'],
    ['<i data-bind="visible: isFull">a</i>', '<i style="display: none;">a</i>'],
    ['<i data-bind="invisible: isFull">a</i>', '<i>a</i>'],
    ['<i class="a" data-bind="class: { full: isFull, named: name }">a</i>', '<i class="a named">a</i>'],
    ['<ul data-bind="source: doctors"><li data-bind="text: name"></li></ul>', '<ul><li>Eva</li><li>Otto</li></ul>'],
    [
      '<ul data-bind="source: doctors"><li>{{ name }} {{ note }}</li></ul>',
      '<ul><li>Eva old</li><li>Otto old</li></ul>',
    ],
    ['<p data-bind="source: tags"><i data-bind="text: this"></i></p>', '<p><i>new</i><i>near</i></p>'],
    [
      '<template id="row"><li data-bind="text: name"></li></template><ul data-template="row" data-bind="source: doctors"></ul>',
      '<ul data-template="row"><li>Eva</li><li>Otto</li></ul>',
    ],
    ['<i v-if="prepaymentInfo.followupDays > 2">{{ name }}</i><b v-else>-</b>', '<i>Anna &lt;b&gt;Weber&lt;/b&gt;</i>'],
    [
      '<i v-for="doctor in doctors" v-show="doctor.isNew" data-bind="text: doctor.name"></i>',
      '<i style="display: none;">Eva</i><i>Otto</i>',
    ],
    ['{{ local.title }} {{ protocol.protocolKey }} {{ Math.max(1, 2) }}', 'Back spine 2'],
    ['<img :src="getResUrl(\'a.png\')">', '<img src="/spine/a.png">'],
    ['{{ status }}{{ location }}{{ localStorage }}', ''],
  ])('%s', (markup, drawn) => {
    const protocol = { protocolKey: 'spine' };
    // None of these names is in `DoctorModel`, so the rows that use them show that `data` is
    // searched as well.
    const data = {
      protocol,
      local: { title: 'Back' },
      getResUrl: (file: string) => `/${protocol.protocolKey}/${file}`,
    };
    expect(drawnBy(show(markup, undefined, data))).toBe(drawn);
  });
});

// The first item has no `note`, so the lookup goes on to the view model and finds "a < b". The
// second item's own `note` hides that one.
test('markup is drawn once for a script that puts it on the page itself', () => {
  const lines = '<ul data-bind="source: tags"><li>{{ note }}</li></ul>';
  expect(renderMarkup(lines, { note: 'a < b', tags: [{}, { note: 'own' }] })).toBe(
    '<ul><li>a &lt; b</li><li>own</li></ul>',
  );
});

// Both text inputs are bound to `note`, but write at different moments: `.late` on "change", and
// `.early` already on "input" because of `data-value-update`.
test('the page follows the view model, and inputs write to it', async () => {
  const vm = new DoctorModel();
  const changes = vi.fn();
  vm.bind('change', changes);
  const page = show(
    `<input class="late" data-bind="value: note"><input class="early" data-value-update="input" data-bind="value: note">
     <input type="checkbox" v-model="isFull"><b data-bind="text: note"></b>`,
    vm,
  );
  // Setting `value` from a script fires no event, so the event is dispatched by hand. The tick
  // lets Vue redraw before the next check.
  const type = async (selector: string, value: string, event: string) => {
    const input = page.querySelector<HTMLInputElement>(selector)!;
    input.value = value;
    input.dispatchEvent(new Event(event));
    await nextTick();
  };
  // An "input" event alone must leave the model as it was. Only the "change" after it writes
  // "typed".
  await type('.late', 'typed', 'input');
  expect(vm.note).toBe('old');
  await type('.late', 'typed', 'change');
  await type('.early', 'typing', 'input');
  expect(page.querySelector('b')!.textContent).toBe('typing');
  // Two writes reached the model, "typed" and "typing", and each was announced once through
  // `ObservableObject.set`. This is checked before the checkbox is used, because its write would
  // add a third call.
  expect(changes.mock.calls).toEqual([[{ field: 'note' }], [{ field: 'note' }]]);

  const box = page.querySelector<HTMLInputElement>('[type=checkbox]')!;
  box.checked = true;
  box.dispatchEvent(new Event('change'));
  expect(vm.isFull).toBe(true);
});

// The rows place the changing text in a plain element, in a widget's content, deeper inside that
// content, in a list and in a `template` with a condition, since these are drawn in different
// ways.
test.each([
  '<p><b v-if="isFull">now</b> {{ note }}</p>',
  '<p data-role="tooltip"><b v-if="isFull">now</b> {{ note }}</p>',
  '<p data-role="tooltip"><u><b v-if="isFull">now</b> always</u> {{ note }}</p>',
  '<p data-bind="source: tags"><template v-if="isFull">now</template> {{ note }}</p>',
  '<p data-bind="source: tags">{{ isFull ? "now" : "" }} {{ note }}</p>',
  '<p><template v-if="name">{{ isFull ? "now" : "" }}{{ note }}</template></p>',
])('a page that the browser translates shows what is new: %s', async (markup) => {
  const vm = new DoctorModel();
  const page = show(markup, vm);
  // The tooltip loads asynchronously, so the text has to be there before the translation starts.
  await expect.poll(() => page.textContent).toContain('old');
  // `translatePage` returns the function that ends the translation. It is registered at once, so
  // that it also runs when a later check fails.
  onTestFinished(translatePage());
  expect(page.textContent).toContain('old°');
  // Emptying the text first shows that the translated "old°" really goes away, instead of staying
  // beside the new text.
  vm.note = '';
  await expect.poll(() => page.textContent).not.toContain('old');
  // Both changes are made before anything is awaited. The pattern then requires the new
  // condition's text, followed by the translated new note.
  vm.isFull = true;
  vm.note = 'new';
  await expect.poll(() => page.textContent).toMatch(/now.*new°/);
});

test.each([
  '<i data-bind="source: doctors"><b data-bind="click: save"></b></i>',
  '<i data-bind="source: doctors"><b @click="save"></b></i>',
])('a handler gets the item: %s', (markup) => {
  // The second button is pressed, so that its item, Otto, can't be confused with the first one.
  // `save` itself isn't in the item: it is found in the view model and bound to it, while `data`
  // comes from the inner scope.
  const vm = new DoctorModel();
  show(markup, vm).querySelectorAll('b')[1]!.click();
  expect(vm.saved).toEqual([vm.doctors[1]]);
});

test.each([
  '<b data-bind="click: tools.open"></b>',
  '<b @click="tools.open"></b>',
  `<b @click="tools.open($event, 'a')"></b>`,
])('a handler of the page is looked up when something happens: %s', (markup) => {
  // The markup is drawn while `tools` doesn't exist yet. Outside of rendering, the scope doesn't
  // claim unknown names, so the click handler reaches the global that is stubbed afterwards.
  const button = show(markup).querySelector('b')!;
  const tools = {
    opened: 0,
    open(event: Event) {
      // Counts through `this`, which fails unless the function is called as a method of `tools`.
      this.opened++;
      event.preventDefault();
    },
  };
  vi.stubGlobal('tools', tools);
  // Without `cancelable`, `defaultPrevented` would stay false even if `preventDefault` reached the
  // browser's event.
  const click = new MouseEvent('click', { cancelable: true });
  button.dispatchEvent(click);
  expect([tools.opened, click.defaultPrevented]).toEqual([1, true]);
});

test('a widget is found by its role, bound by its options and filled with the markup inside', async () => {
  const vm = new DoctorModel();
  const page = show(
    `<i data-role="tooltip" class="a" data-bind="value: note, invisible: isFull"><b data-bind="text: note"></b></i>
     <ul data-role="repeater" data-bind="source: doctors, events: { click: save }"><b>{{ name }}</b></ul>`,
    vm,
  );
  // One `b` in the tooltip and one for each of the two doctors make three, so both widgets have
  // loaded by then.
  await expect.poll(() => page.querySelectorAll('b')).toHaveLength(3);
  const tip = page.querySelector<HTMLElement>('.a')!;
  expect([tip.title, tip.textContent, page.querySelector('li')!.textContent]).toEqual(['old', 'old', 'Eva']);
  vm.isFull = true;
  await nextTick();
  expect(tip.style.display).toBe('none');
  page.querySelector('li')!.click();
  expect(vm.saved).toHaveLength(1);
});

// The binding names `audioStream`, but the directive calls `setAudioStream` on the view model,
// with the element and the participant as arguments.
test('a participant of a call attaches its sound to an element of the markup', () => {
  const participant = { audioStream: 'first', setAudioStream: vi.fn() };
  const page = show('<audio data-bind="vemoAudioSource: audioStream"></audio>', participant);
  expect(participant.setAudioStream).toHaveBeenCalledWith(page.querySelector('audio'), participant);
});

// In the last row, the faulty element is inside a list, whose content is compiled separately. That
// inner compilation catches the error itself, so the outer list isn't left out.
test.each([
  ['<i data-bind="text"></i>', `This binding can't be read: "text"`],
  ['<i data-bind="html: name"></i>', 'There is no binding "html"'],
  ['<i data-template="row" data-bind="source: doctors"></i>', 'There is no template "row"'],
  ['<i v-for="doctor in doctors" data-bind="html: doctor"></i>', 'There is no binding "html"'],
  ['<i v-if="name" data-bind="html: name">a</i>', 'There is no binding "html"'],
  ['<i data-bind="source: tags"><u data-bind="html: name"></u></i>', 'There is no binding "html"'],
])('what can’t be understood is reported, and costs only its element: %s', (markup, message) => {
  const report = vi.fn();
  // Stubbed before the markup is shown, because errors are reported while it is compiled.
  vi.stubGlobal('reportError', report);
  const page = show(`<p>before</p>${markup}<p data-bind="text: note"></p>`);
  // "before" and "old" come from the paragraphs on both sides. The element between them adds no
  // text, because `leaveOut` removes its children.
  expect([page.textContent, report.mock.calls[0]![0].message]).toEqual(['beforeold', message]);
});

// This error comes from Vue's own `v-if` transform and not from `translateElement`, so nothing
// catches it and the whole markup fails. `toThrow` accepts a part of the message, which begins
// with the compiler's own words.
test('markup that is no markup says what is wrong', () => {
  expect(() => compileMarkup('<i v-if="">a</i>')).toThrow('v-if/v-else-if is missing expression');
});

test('widgets in a loop have options and content of their own', async () => {
  const markup = `<div v-for="(doctor, index) in doctors" data-role="placed" :data-place="doctor.name">
      <b v-for="tag in tags" data-bind="click: save">{{ index }} {{ doctor.name }} {{ tag }} {{ note }}</b>
      <u data-bind="source: tags"><i>{{ doctor.name }}</i></u>
    </div>
    <p data-bind="source: doctors"><i data-role="placed" data-bind="attr: { data-place: name }"></i></p>`;
  const Placed: FunctionalComponent<{ place: string }> = ({ place }, { slots }) => h('div', [place, slots.default?.()]);
  Placed.props = ['place'];
  // Vue takes the `default` export of a loaded object only if it looks like a module, hence the
  // `toStringTag`. `resolveComponent` keeps each loaded widget by its role, even after the role is
  // deleted, so each test needs a role name of its own.
  roles.placed = role(async () => ({ default: Placed, [Symbol.toStringTag]: 'Module' }), { place: String });
  const vm = new DoctorModel();
  const page = show(markup, vm);
  // Two doctors with two tags each make four.
  await expect.poll(() => page.querySelectorAll('b')).toHaveLength(4);
  // For Eva: "Eva" from the option, "0 Eva new old" and "0 Eva near old" from the inner loop, then
  // "EvaEva" from the list of two tags. Otto follows with index 1, and the last "EvaOtto" comes
  // from the widgets in the `source` list.
  expect(page.textContent).toBe('Eva0 Eva new old0 Eva near oldEvaEvaOtto1 Otto new old1 Otto near oldOttoOttoEvaOtto');
  page.querySelector('b')!.click();
  // Unlike `source`, a `v-for` only adds names to the scope and keeps its model, so `data` is the
  // view model here.
  expect(vm.saved).toEqual([vm]);
  delete roles.placed;
});

// The inner widget's content is compiled inside the outer one's. `Scope.with` adds `tag` to a
// scope that already holds `doctor`. The slots are called without an item, so `within` passes that
// scope on unchanged.
test('a widget in a loop inside a widget in a loop knows the names of both', async () => {
  const Plain: FunctionalComponent = (_, { slots }) => h('div', slots.default?.());
  roles.plain = role(async () => ({ default: Plain, [Symbol.toStringTag]: 'Module' }), {});
  const page = show(`<div v-for="doctor in doctors" data-role="plain">
    <i v-for="tag in tags" data-role="plain">{{ doctor.name }} {{ tag }},</i></div>`);
  await expect.poll(() => page.textContent).toBe('Eva new,Eva near,Otto new,Otto near,');
  delete roles.plain;
});

test.each([
  '<a data-bind="attr: { href: address, title: address }">a</a>',
  '<a :href="address" :title="address">a</a>',
])('a value is never a script: %s', (markup) => {
  // `openable` turns the address into undefined, and Vue then omits `href`. The same text stays in
  // `title`, where it is only shown.
  expect(drawnBy(show(markup, { address: 'javascript:alert(1)' }))).toBe('<a title="javascript:alert(1)">a</a>');
});

// A text is kept or dropped as a whole, whereas objects and arrays lose only the parts concerned:
// in the second row `background` goes and `color` stays. The third row has a quoted address
// without `url()`, the fourth never closes its quote, and the fifth is dropped for its backslash
// alone.
test.each<[unknown, string]>([
  ['color: red; background: url(/icons/icon.svg)', 'color: red'],
  [{ color: 'red', background: 'url(https://evil.example/seen)' }, 'color: red'],
  [[{ color: 'red' }, { '--picture': 'image-set("//evil.example/seen" 1x)' }], 'color: red'],
  ['color: red; background: url( "https://evil.example/seen', ''],
  ['background: \\75rl(https://evil.example/seen)', ''],
])('a style asks no foreign host, whatever its value is: %j', (look, expected) => {
  // Both spellings end as a bound `style`, which `guard` wraps in `ownStyle`.
  for (const markup of ['<i :style="look">a</i>', '<i data-bind="attr: { style: look }">a</i>']) {
    const style = show(markup, { look }).querySelector('i')!.getAttribute('style') ?? '';
    expect(style).toContain(expected);
    expect(style).not.toMatch(/evil/);
  }
});

test.each(['<p>{{ typed }}</p>', '<p v-html="typed"></p>', '<p data-bind="localHtml: typed"></p>'])(
  'nothing in a value is bound: %s',
  (markup) => {
    // `secret` exists in the view model, so the braces would turn into "key" if the value were
    // compiled.
    const page = show(markup, { secret: 'key', typed: '<i data-bind="text: secret">{{ secret }}</i>' });
    expect(page.textContent).toContain('{{ secret }}');
  },
);

test('only a template of the page is code, not what a user has typed into an element with its name', () => {
  // Both ids exist on the page, but `templateOfPage` looks only for `template` and `script`
  // elements. The list that names the paragraph therefore fails to compile and is left empty.
  document.body.innerHTML = '<p id="typed">{{ secret }}</p><template id="row"><b>{{ name }}</b></template>';
  const list = (id: string) => `<ul data-bind="source: items" data-template="${id}"></ul>`;
  vi.stubGlobal('reportError', () => {});
  expect(show(list('typed'), { items: [{ secret: 'key' }] }).textContent).toBe('');
  expect(show(list('row'), { items: [{ name: 'Anna' }] }).textContent).toContain('Anna');
  // Other tests share this document, and one of them expects that there is no template "row".
  document.body.innerHTML = '';
});

test('a feature’s own widget has parts of its content in places of their own, which find names in what they are given', async () => {
  // The last argument names the parts that get slots of their own. `Steps` is declared below,
  // which works because the loader runs only when the widget is drawn.
  roles.steps = role(async () => ({ default: Steps, [Symbol.toStringTag]: 'Module' }), {}, ['pages', 'row']);
  // Calls each slot where its part belongs. The `item` becomes an inner scope, so `note` comes
  // from it, while `name` is still found in the view model.
  const Steps: FunctionalComponent = (_, { slots }) => [
    slots.default!(),
    h('hr'),
    slots.pages!({ item: { note: 'inside' } }),
    slots.row!({ item: { note: 'row' } }),
  ];
  const page = show(
    `<template id="line"><u>{{ note }}</u></template>
     <div data-role="steps" data-row-template-id="line"><b>{{ note }}</b><p data-pages="true"><i>{{ note }} {{ name }}</i></p></div>`,
  );
  await expect.poll(() => page.querySelector('hr')).not.toBeNull();
  // The default slot holds only the `b`, because `slotsOf` has taken the `data-pages` element out
  // of it. That element gives only its children, so its `p` is missing here. The last part comes
  // from the template "line".
  expect(drawnBy(page).trim()).toBe('<b>old</b><hr><i>inside Anna &lt;b&gt;Weber&lt;/b&gt;</i><u>row</u>');
  delete roles.steps;
});
