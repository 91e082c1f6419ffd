import { type DirectiveNode, type ElementNode, ElementTypes, NodeTypes, parse } from '@vue/compiler-dom';
import { camelize } from 'vue';
import { type Role, readOptions, roles } from '../roles';
import { attribute, findBinder, PATH, readBindings, type Translation } from './bindings';

const ENTRY = /^(input|select|textarea)$/;

export const attributesOf = ({ props }: ElementNode): Record<string, string> =>
  Object.fromEntries(
    props.flatMap((prop) => (prop.type === NodeTypes.ATTRIBUTE ? [[prop.name, prop.value?.content ?? '']] : [])),
  );

/** `template`: id of a template that stands in place of the element's own content. */
export type DrawContent = (element: ElementNode, names: string, template?: string) => string;

interface Around {
  /** Answers markup that draws an element's content with the names in that attribute. */
  drawContent: DrawContent;
  /** expression for the names that the element can use */
  scope: string;
}

/** Says in Vue's words what "data-role" and "data-bind" ask for. */
export function translateElement(element: ElementNode, around: Around): void {
  const attributes = attributesOf(element);
  const dataset = Object.fromEntries(
    Object.entries(attributes).flatMap(([name, value]) =>
      name.startsWith('data-') ? [[camelize(name.slice('data-'.length)), value]] : [],
    ),
  );
  // Controls that have no style of their own look like all others.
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

/** In a loop each widget has options of its own: ":data-component-id" is the prop as well. */
const boundOptions = ({ props }: ElementNode, { options }: Pick<Role, 'options'>): DirectiveNode[] =>
  props.flatMap((prop) => {
    if (prop.type !== NodeTypes.DIRECTIVE || prop.name !== 'bind' || prop.arg?.type !== NodeTypes.SIMPLE_EXPRESSION)
      return [];
    const name = camelize(prop.arg.content.replace(/^data-/, ''));
    return name in options ? [{ ...prop, arg: { ...prop.arg, content: name } }] : [];
  });

const slot = (name: string, element: ElementNode, { drawContent, scope }: Around, template?: string) =>
  `<template #${name}="slot">${drawContent(element, `:names="${scope}.within(slot)"`, template)}</template>`;

/** Takes out of the widget what has a place of its own. */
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

/** Nothing of the element is seen, and what counts its neighbours finds it. */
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

/** What the values of some attributes pass through. */
const GUARDS = new Map([
  ['href', 'openable'],
  ['style', 'ownStyle'],
]);

/** Handlers get one kind of event, what comes as markup is cleaned, no address is a script, and no style asks elsewhere. */
function guard({ name, arg, exp }: DirectiveNode): void {
  if (exp?.type !== NodeTypes.SIMPLE_EXPRESSION) return;
  const { content } = exp;
  if (name === 'on' && PATH.test(content)) exp.content = `${content}($scope.event($event))`;
  if (name === 'html') exp.content = `_own.cleanMarkup(${content})`;
  const guarded = name === 'bind' && GUARDS.get(arg?.loc.source ?? '');
  if (guarded) exp.content = `_own.${guarded}(${content})`;
}
