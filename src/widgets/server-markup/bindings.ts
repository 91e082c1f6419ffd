/** Translation of a binding into Vue's template syntax. */
export interface Translation {
  attributes?: string;
  /** content that replaces the element's own */
  content?: string;
  /** role of a widget that replaces the element */
  widget?: string;
}

export interface BoundElement {
  dataset: Record<string, string>;
  /** expression that returns the element's scope: the names that the element can use */
  scope: string;
  /** Returns the markup of a component that renders the element's content. The text in `attributes` is written into the
   *  component's tag, and must contain `:names="..."`. The value of `names` is the `Scope` in which the content looks
   *  up everything that it uses by name. */
  drawContent(attributes: string): string;
}

type Binder = (value: string, element: BoundElement) => Translation;
type ToExpression = (value: string, element: BoundElement) => string;

/** Matches names joined by full stops, such as "doctor.name". */
export const PATH = /^[a-z_$][\w$]*(\.[\w$]+)*$/i;

/** Splits the text of "data-bind" into names and values. Example: "text: doctor.name, events: { change: save }". */
export function readBindings(text: string): [name: string, value: string][] {
  const pairs = text.match(/(?:\{[^}]*\}|\([^)]*\)|'[^']*'|[^,])+/g) ?? [];
  return pairs.map((pair) => {
    const [, name, value] = /^\s*'?([\w$-]+)'?\s*:\s*(.*\S)\s*$/s.exec(pair) ?? [];
    if (!name || !value) throw new Error(`This binding can't be read: "${text}"`);
    return [name, value];
  });
}

const readGroup = (group: string) => readBindings(group.replace(/^\{|\}$/g, ''));

/** Returns an expression that reads a path such as "doctor.name". It doesn't fail if a part of the path is missing. A
 *  binding that isn't a path is returned unchanged. */
function readPath(binding: string): string {
  if (!PATH.test(binding)) return binding;
  const owner = binding.split('.').slice(0, -1).join('?.') || 'null';
  // If the value is a function, `_own.answer` calls it as a method of its owner and passes `this`. Within a list that is
  // bound with `source`, `this` is the current item. Everywhere else, even inside a `v-for`, it is the view model.
  return `_own.answer(${binding.replaceAll('.', '?.')}, ${owner}, this)`;
}
const not: ToExpression = (value) => `!(${readPath(value)})`;
const asWritten: ToExpression = (value) => value;

export const attribute = (name: string, expression: string): string =>
  `${name}="${expression.replaceAll('&', '&amp;').replaceAll('"', '&quot;')}"`;

const toAttribute =
  (name: string, toExpression: ToExpression = readPath): Binder =>
  (value, element) => ({ attributes: attribute(name, toExpression(value, element)) });

const toAttributes =
  (mark: string, toExpression: ToExpression = readPath): Binder =>
  (group, element) => {
    const pairs = readGroup(group).map(([name, value]) => attribute(mark + name, toExpression(value, element)));
    return { attributes: pairs.join(' ') };
  };

const toText =
  (toExpression: ToExpression = readPath): Binder =>
  (value, element) => ({ content: `{{ ${toExpression(value, element)} }}` });

const classes = toAttribute(':class', (value) => {
  if (!value.startsWith('{')) return readPath(value);
  return `{ ${readGroup(value).map(([name, path]) => `'${name}': ${readPath(path)}`)} }`;
});

/** Two-way binding of an input. By default, typed text reaches the view model only when the user leaves the input. */
const input: Binder = (path, { dataset }) => ({
  attributes: attribute(dataset.valueUpdate === 'input' ? 'v-model' : 'v-model.lazy', path),
});

/** bindings for both elements and widgets */
const common: Record<string, Binder> = {
  text: toText(),
  buttonText: toText(),
  visible: toAttribute('v-show'),
  invisible: toAttribute('v-show', not),
  disabled: toAttribute(':disabled'),
  enabled: toAttribute(':disabled', not),
  class: classes,
  customCSS: classes,
  click: toAttribute('@click', asWritten),
  events: toAttributes('@', asWritten),
  attr: toAttributes(':'),
};

const ofElements: Record<string, Binder> = {
  ...common,
  value: input,
  checked: input,
  source: (value, { drawContent, scope }) => {
    const each = attribute('v-for', `{ key, scope } in ${scope}.each(${readPath(value)})`);
    return { content: drawContent(`${each} :key="key" :names="scope"`) };
  },
  date: toText((value, { dataset }) => `_own.dateText(${readPath(value)}, '${dataset.dateformat}')`),
  localText: toText((value) => `_own.localText(${readPath(value)})`),
  localHtml: (value) => ({ attributes: attribute('v-html', `_own.localText(${readPath(value)})`), content: '' }),
  vemoAvatarImage: (id) => ({ widget: 'vemoavatarimage', attributes: attribute(':avatar-id', readPath(id)) }),
  vemoAudioSource: (field) => ({ attributes: `v-vemo-audio-source:${field}="this"` }),
};

/** Binding that sets the widget's prop of the same name. If the value is a path, the widget can also write to it. */
const option =
  (name: string): Binder =>
  (value) => {
    const given = attribute(`:${name}`, readPath(value));
    return { attributes: PATH.test(value) ? `${given} ${attribute(`@update:${name}`, `${value} = $event`)}` : given };
  };

export function findBinder(name: string, isWidget: boolean): Binder {
  const binder = isWidget ? (common[name] ?? option(name === 'value' ? 'modelValue' : name)) : ofElements[name];
  if (!binder) throw new Error(`There is no binding "${name}"`);
  return binder;
}
