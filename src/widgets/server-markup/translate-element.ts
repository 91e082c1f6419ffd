import { type DirectiveNode, type ElementNode, ElementTypes, NodeTypes, parse } from '@vue/compiler-dom';
import { camelize } from 'vue';
import { type Role, readOptions, roles } from '../roles';
import { attribute, findBinder, PATH, readBindings, type Translation } from './bindings';

const ENTRY = /^(input|select|textarea)$/;

export const attributesOf = ({ props }: ElementNode): Record<string, string> =>
  Object.fromEntries(
    props.flatMap((prop) => (prop.type === NodeTypes.ATTRIBUTE ? [[prop.name, prop.value?.content ?? '']] : [])),
  );

/** Returns the markup of a tag that renders the content of `element`, or the template with the id `template` if one is
 *  given. `names` is a piece of markup with attributes, which is added to this tag. For example, the attribute
 *  `:names="scope"` lets the expressions in the content use the variables in `scope`. */
export type DrawContent = (element: ElementNode, names: string, template?: string) => string;

interface Around {
  drawContent: DrawContent;
  /** expression for the scope, which holds the names that the element can use */
  scope: string;
}

/** Translates the attributes "data-role" and "data-bind" of an element into Vue's template syntax. */
export function translateElement(element: ElementNode, around: Around): void {
  const attributes = attributesOf(element);
  const dataset = Object.fromEntries(
    Object.entries(attributes).flatMap(([name, value]) =>
      name.startsWith('data-') ? [[camelize(name.slice('data-'.length)), value]] : [],
    ),
  );
  // A button without a class and without a role gets the look of the application's own buttons.
  const isPlain = !attributes.class && !dataset.role;
  const { role = element.tag === 'button' && isPlain ? 'button' : '', bind = '', template } = dataset;

  const translations: Translation[] = readBindings(bind).map(([name, value]) =>
    findBinder(name, role in roles)(value, {
      dataset,
      scope: around.scope,
      drawContent: (names) => around.drawContent(element, names),
    }),
  );
  if (role in roles) {
    const slots = slotsOf(element, role, around);
    const hasContent = element.children.length > 0 || template;
    if (hasContent) slots.unshift(slot('default', element, around));
    translations.push({
      widget: role,
      attributes: attribute('v-bind', JSON.stringify(readOptions(roles[role]!, dataset))),
      content: slots.join('') || undefined,
    });
  }
  if (isPlain && ENTRY.test(element.tag)) translations.push({ attributes: 'class="markup-entry"' });
  if (translations.length) rewrite(element, translations);
  if (role in roles) element.props.push(...boundOptions(element, roles[role]!));
  for (const prop of element.props) if (prop.type === NodeTypes.DIRECTIVE) guard(prop);
}

/** Returns bound data attributes as props: ":data-component-id" sets `componentId`. */
const boundOptions = ({ props }: ElementNode, { options }: Pick<Role, 'options'>): DirectiveNode[] =>
  props.flatMap((prop) => {
    if (prop.type !== NodeTypes.DIRECTIVE || prop.name !== 'bind' || prop.arg?.type !== NodeTypes.SIMPLE_EXPRESSION)
      return [];
    const name = camelize(prop.arg.content.replace(/^data-/, ''));
    return name in options ? [{ ...prop, arg: { ...prop.arg, content: name } }] : [];
  });

const slot = (name: string, element: ElementNode, { drawContent, scope }: Around, template?: string) =>
  `<template #${name}="slot">${drawContent(element, `:names="${scope}.within(slot)"`, template)}</template>`;

/** Returns the named slots of a widget, and removes their content from its default slot. */
function slotsOf(widget: ElementNode, role: string, around: Around): string[] {
  const { parts = [] } = roles[role]!;
  return parts.flatMap((name) => {
    const template = attributesOf(widget)[`data-${name}-template-id`];
    if (template) return slot(name, widget, around, template);
    const part = widget.children.find(
      (child): child is ElementNode => child.type === NodeTypes.ELEMENT && `data-${name}` in attributesOf(child),
    );
    widget.children = widget.children.filter((child) => child !== part);
    return part ? slot(name, part, around) : [];
  });
}

/** Empties and hides an element. It isn't removed, because scripts and styles may depend on the number of elements
 *  beside it. */
export function leaveOut(element: ElementNode): void {
  element.props = (parse('<i hidden></i>').children[0] as ElementNode).props;
  element.children = [];
}

function rewrite(element: ElementNode, translations: Translation[]): void {
  const attributes = translations.map((translation) => translation.attributes ?? '').join(' ');
  const content = translations.find((translation) => translation.content !== undefined)?.content;
  const widget = translations.find((translation) => translation.widget)?.widget;
  const written = parse(`<i ${attributes}>${content ?? ''}</i>`).children[0] as ElementNode;
  element.props = [...element.props.filter(({ name }) => name !== 'data-bind'), ...written.props];
  if (content !== undefined) element.children = written.children;
  if (widget) Object.assign(element, { tag: `role-${widget}`, tagType: ElementTypes.COMPONENT });
}

/** Names of functions in `helpers` (`compile-markup.ts`) that check the value of an attribute, by the name of the
 *  attribute. */
const GUARDS = new Map([
  ['href', 'openable'],
  ['style', 'ownStyle'],
]);

/** Makes a directive safe: handlers get a `MarkupEvent`, HTML is sanitised, links can't run scripts, and styles can't
 *  load from foreign hosts. */
function guard({ name, arg, exp }: DirectiveNode): void {
  if (exp?.type !== NodeTypes.SIMPLE_EXPRESSION) return;
  const { content } = exp;
  if (name === 'on' && PATH.test(content)) exp.content = `${content}($scope.event($event))`;
  if (name === 'html') exp.content = `_own.cleanMarkup(${content})`;
  const guarded = name === 'bind' && GUARDS.get(arg?.loc.source ?? '');
  if (guarded) exp.content = `_own.${guarded}(${content})`;
}
