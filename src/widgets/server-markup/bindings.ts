import {
  type Component,
  type DirectiveArguments,
  Fragment,
  h,
  type VNodeArrayChildren,
  vModelDynamic,
  vShow,
} from 'vue';
import { type ListSource, toDataSource, uidOf } from '../../toolkit/data-source';
import { isSafeAttribute } from '../binders/clean-markup';
import { vVemoAudioSource } from '../binders/directives';
import { dateText, localHtml, localText } from '../binders/shown-texts';
import VemoAvatarImage from '../binders/VemoAvatarImage.vue';
import type { Bindings, Path } from './read-bindings';
import { MarkupEvent, Scope } from './scope';

/** An element of the markup on its way to the page. Bindings change it. */
export interface Drawing {
  tag: string | Component;
  props: Record<string, unknown>;
  directives: DirectiveArguments;
  /** in place of the content that the markup gives it */
  children?: VNodeArrayChildren;
  drawContent: (scope: Scope) => VNodeArrayChildren;
}

type Binder = (drawing: Drawing, binding: Path & Bindings, scope: Scope) => void;

const handler = (path: Path, scope: Scope) => (payload: unknown) => {
  // The events of widgets have records of their own.
  if (!(payload instanceof Event)) return scope.run(path, payload);
  const event = new MarkupEvent(payload, scope.model);
  scope.run(path, event);
  if (event.defaultPrevented) payload.preventDefault();
};

const listenerName = (event: string) => `on${event[0]!.toUpperCase()}${event.slice(1)}`;

/** For a binding to one value. */
const value =
  (apply: (drawing: Drawing, value: unknown) => void): Binder =>
  (drawing, path, scope) =>
    apply(drawing, scope.read(path));

const text = value((drawing, shown) => {
  drawing.children = [String(shown ?? '')];
});

const inputValue: Binder = ({ props, directives }, path, scope) => {
  props['onUpdate:modelValue'] = (typed: unknown) => scope.write(path, typed);
  const isLazy = props['data-value-update'] !== 'input';
  directives.push([vModelDynamic, scope.read(path), '', { lazy: isLazy }]);
};

const classes: Binder = ({ props }, binding, scope) => {
  const isOne = typeof binding.path === 'string';
  const named = isOne
    ? scope.read(binding)
    : Object.fromEntries(Object.entries(binding).map(([name, path]) => [name, scope.read(path)]));
  props.class = [props.class, named];
};

/** What both elements and widgets understand. */
const common: Record<string, Binder> = {
  visible: value(({ directives }, isVisible) => directives.push([vShow, Boolean(isVisible)])),
  invisible: value(({ directives }, isHidden) => directives.push([vShow, !isHidden])),
  class: classes,
  customCSS: classes,
  click: ({ props }, path, scope) => {
    props.onClick = handler(path, scope);
  },
  events: ({ props }, binding, scope) => {
    for (const [event, path] of Object.entries(binding)) props[listenerName(event)] = handler(path, scope);
  },
  attr: ({ tag, props }, binding, scope) => {
    for (const [name, path] of Object.entries(binding)) {
      const shown = scope.read(path);
      if (isSafeAttribute(typeof tag === 'string' ? tag : 'div', name, String(shown))) props[name] = shown;
    }
  },
};

const ofElements: Record<string, Binder> = {
  ...common,
  text,
  buttonText: text,
  value: inputValue,
  checked: inputValue,
  disabled: value(({ props }, isDisabled) => {
    props.disabled = Boolean(isDisabled);
  }),
  enabled: value(({ props }, isEnabled) => {
    props.disabled = !isEnabled;
  }),
  source: (drawing, path, scope) => {
    const items = toDataSource((scope.read(path) ?? []) as ListSource<unknown>).view();
    drawing.children = items.map((item, index) =>
      h(Fragment, { key: uidOf(item) ?? index }, drawing.drawContent(new Scope(item, scope))),
    );
  },
  date: value((drawing, date) => {
    drawing.children = [dateText(date as string, drawing.props['data-dateformat'] as string)];
  }),
  localText: value((drawing, shown) => {
    drawing.children = [localText(shown as string)];
  }),
  localHtml: value((drawing, shown) => {
    drawing.props.innerHTML = localHtml(shown as string);
    drawing.children = [];
  }),
  vemoAvatarImage: value((drawing, avatarId) => {
    drawing.tag = VemoAvatarImage;
    drawing.props.avatarId = avatarId;
  }),
  vemoAudioSource: ({ directives }, { path }, scope) => directives.push([vVemoAudioSource, scope.model, path]),
};

/** Every other binding of a widget is an option of that name, which the widget may write back. */
const option =
  (name: string): Binder =>
  ({ props }, path, scope) => {
    props[name] = scope.read(path);
    props[`onUpdate:${name}`] = (chosen: unknown) => scope.write(path, chosen);
  };

export function findBinder(name: string, isWidget: boolean): Binder {
  // A widget hands what it doesn't know to its element, where these would take a value for markup.
  const isOption = isWidget && /^\w+$/.test(name) && !name.endsWith('HTML');
  const binder = isOption ? (common[name] ?? option(name === 'value' ? 'modelValue' : name)) : ofElements[name];
  if (!binder) throw new Error(`There is no binding "${name}"`);
  return binder;
}
