// @vitest-environment happy-dom

import { afterEach, describe, expect, test, vi } from 'vitest';
import { createApp, nextTick } from 'vue';
import { ObservableObject } from '../../toolkit';
import { compileMarkup } from './compile-markup';
import MarkupView from './MarkupView.vue';
import { readBindings } from './read-bindings';

class DoctorModel extends ObservableObject {
  name = 'Anna <b>Weber</b>';
  isFull = false;
  prepaymentInfo = { followupDays: 3 };
  doctors = [{ name: 'Eva' }, { name: 'Otto' }];
  tags = ['new', 'near'];
  note = 'old';
  saved: unknown[] = [];
  getText(id: string) {
    return `${id} of ${this.name.length}`;
  }
  save(event: { data: unknown }) {
    this.saved.push(event.data);
  }
}

const pages: { unmount(): void }[] = [];
function show(markup: string, vm: object = new DoctorModel()) {
  const element = document.createElement('div');
  document.body.append(element);
  const page = createApp(MarkupView, { markup, vm, isOwn: true });
  page.mount(element);
  pages.push(page);
  return element;
}
afterEach(() => {
  for (const page of pages.splice(0)) page.unmount();
});

test.each([
  ['text: name', { text: { path: 'name' } }],
  [
    "text: getText('a.b, {c}'),visible:isOpen",
    { text: { path: 'getText', argument: 'a.b, {c}' }, visible: { path: 'isOpen' } },
  ],
  [
    'events: { change: save, blur: $ms.execute }, disabled: isFull',
    { events: { change: { path: 'save' }, blur: { path: '$ms.execute' } }, disabled: { path: 'isFull' } },
  ],
])('%s', (text, bindings) => {
  expect(readBindings(text)).toMatchObject(bindings);
});

test.each(['text', 'text: ', 'text: a b', 'events: { change: save', 'text: a,', 'text: a + b', "text: f('a"])(
  'refuses "%s"',
  (text) => {
    expect(() => readBindings(text)).toThrow("can't be read");
  },
);

describe('bindings', () => {
  test.each([
    ['<i data-bind="text: prepaymentInfo.followupDays"></i> days', '<i>3</i> days'],
    ['<i data-bind="text: name"></i>', '<i>Anna &lt;b&gt;Weber&lt;/b&gt;</i>'],
    ['<i data-bind="text: missing.step">old</i>', '<i></i>'],
    ['<i data-bind="text: getText(\'intro\')"></i>', '<i>intro of 17</i>'],
    ['<i data-bind="visible: isFull">a</i>', '<i style="display: none;">a</i>'],
    ['<i data-bind="invisible: isFull">a</i>', '<i>a</i>'],
    ['<i class="a" data-bind="class: { full: isFull, named: name }">a</i>', '<i class="a named">a</i>'],
    ['<ul data-bind="source: doctors"><li data-bind="text: name"></li></ul>', '<ul><li>Eva</li><li>Otto</li></ul>'],
    ['<p data-bind="source: tags"><i data-bind="text: this"></i></p>', '<p><i>new</i><i>near</i></p>'],
    [
      '<template id="row"><li data-bind="text: name"></li></template><ul data-template="row" data-bind="source: doctors"></ul>',
      '<ul data-template="row"><li>Eva</li><li>Otto</li></ul>',
    ],
  ])('%s', (markup, drawn) => {
    expect(show(markup).innerHTML.replace(/<!--.*?-->/g, '')).toBe(drawn);
  });

  test('the page follows the view model, and inputs write to it', async () => {
    const vm = new DoctorModel();
    const changes = vi.fn();
    vm.bind('change', changes);
    const page = show(
      `<input class="late" data-bind="value: note"><input class="early" data-value-update="input" data-bind="value: note">
       <input type="checkbox" data-bind="checked: isFull"><b data-bind="text: note"></b>`,
      vm,
    );
    const type = async (selector: string, value: string, event: string) => {
      const input = page.querySelector<HTMLInputElement>(selector)!;
      input.value = value;
      input.dispatchEvent(new Event(event));
      await nextTick();
    };
    await type('.late', 'typed', 'input');
    expect(vm.note).toBe('old');
    await type('.late', 'typed', 'change');
    await type('.early', 'typing', 'input');
    expect(page.querySelector('b')!.textContent).toBe('typing');
    expect(changes.mock.calls).toEqual([[{ field: 'note' }], [{ field: 'note' }]]);

    const box = page.querySelector<HTMLInputElement>('[type=checkbox]')!;
    box.checked = true;
    box.dispatchEvent(new Event('change'));
    expect(vm.isFull).toBe(true);
  });

  test('a handler gets the item, from the view model or from the page as it is at that moment', () => {
    const vm = new DoctorModel();
    const page = show(
      `<a href="#x" data-bind="source: doctors"><i data-bind="click: save"></i></a><b data-bind="click: $tools.open"></b>`,
      vm,
    );
    page.querySelectorAll('i')[1]!.click();
    expect(vm.saved).toEqual([{ name: 'Otto' }]);

    const tools = {
      opened: 0,
      open(event: Event) {
        this.opened++;
        event.preventDefault();
      },
    };
    vi.stubGlobal('$tools', tools);
    const click = new MouseEvent('click', { cancelable: true });
    page.querySelector('b')!.dispatchEvent(click);
    expect([tools.opened, click.defaultPrevented]).toEqual([1, true]);
    vi.unstubAllGlobals();
  });
});

test('a widget is found by its role, bound by its options and filled with the markup inside', async () => {
  const vm = new DoctorModel();
  const page = show(
    `<i data-role="tooltip" class="a" data-bind="value: note, invisible: isFull"><b data-bind="text: note"></b></i>
     <ul data-role="repeater" data-bind="source: doctors, events: { click: save }"><b data-bind="text: name"></b></ul>`,
    vm,
  );
  await vi.waitFor(() => expect(page.querySelectorAll('b')).toHaveLength(3));
  const tip = page.querySelector<HTMLElement>('.a')!;
  expect([tip.title, tip.textContent, page.querySelector('li')!.textContent]).toEqual(['old', 'old', 'Eva']);
  vm.isFull = true;
  await nextTick();
  expect(tip.style.display).toBe('none');
  page.querySelector('li')!.click();
  expect(vm.saved).toHaveLength(1);
});

test.each([
  ['text: name, html: name', 'There is no binding "html"'],
  ['innerHTML: name" data-role="tooltip', 'There is no binding "innerHTML"'],
  ['source: doctors" data-template="row', 'There is no template "row"'],
])('says what is wrong with "%s"', (bindings, message) => {
  expect(() => compileMarkup(`<p data-bind="${bindings}"></p>`)).toThrow(message);
});

test.each([
  ['<i>{{ name }}</i>', '<i>{{ name }}</i>'],
  ['<a data-bind="attr: { href: address, title: address }">a</a>', '<a title="javascript:alert(1)">a</a>'],
  ['<i data-bind="text: localStorage.length"></i>', '<i></i>'],
  ['<i data-bind="text: services.user.getKey"></i>', '<i></i>'],
  [`<i data-bind="text: element.ownerDocument.defaultView.eval('1 + 1')"></i>`, '<i></i>'],
])('markup and values are never code: %s', (markup, drawn) => {
  const services = { user: { getKey: () => 'secret' } };
  const vm = { name: 'Anna', address: 'javascript:alert(1)', services, element: document.body };
  expect(show(markup, vm).innerHTML).toBe(drawn);
});
