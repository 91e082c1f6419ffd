import { type Component, defineAsyncComponent, h, type VNode, type VNodeArrayChildren, withDirectives } from 'vue';
import { readOptions, roles } from '../roles';
import { type Drawing, findBinder } from './bindings';
import { readBindings } from './read-bindings';
import { Scope } from './scope';

type Draw = (scope: Scope) => VNodeArrayChildren;
type FindTemplate = (id: string) => DocumentFragment;

const widgets = new Map<string, Component>();

function findWidget(role: string): Component | undefined {
  const known = roles[role];
  if (known && !widgets.has(role)) widgets.set(role, defineAsyncComponent(known.load));
  return widgets.get(role);
}

/** Makes the function that draws the markup for a view model. Elements are bound by "data-bind", lists take their content
 *  or the `<template>` that "data-template" names for each item, and "data-role" names a widget.
 *  Nothing in the markup is ever run as a script: a binding only holds names. */
export function compileMarkup(markup: string): Draw {
  const { content } = Object.assign(document.createElement('template'), { innerHTML: markup });
  return compileContent(content, (id) => {
    const template = content.getElementById(id) ?? document.getElementById(id);
    if (template instanceof HTMLTemplateElement) return template.content;
    throw new Error(`There is no template "${id}"`);
  });
}

function compileContent(parent: Node, findTemplate: FindTemplate): Draw {
  const nodes = [...parent.childNodes].flatMap((node): ((scope: Scope) => VNode | string)[] => {
    if (node instanceof Text) return [() => node.data];
    if (!(node instanceof Element) || node instanceof HTMLTemplateElement) return [];
    return [compileElement(node as HTMLElement, findTemplate)];
  });
  return (scope) => nodes.map((draw) => draw(scope));
}

function compileElement(element: HTMLElement, findTemplate: FindTemplate): (scope: Scope) => VNode {
  const { bind, role = '', template: templateId } = element.dataset;
  const widget = findWidget(role);
  const props: Record<string, unknown> = Object.fromEntries(
    [...element.attributes].filter(({ name }) => name !== 'data-bind').map(({ name, value }) => [name, value]),
  );
  if (widget) Object.assign(props, readOptions(roles[role]!, element.dataset));
  const binders = Object.entries(bind ? readBindings(bind) : {}).map(([name, binding]) => {
    const bindTo = findBinder(name, widget !== undefined);
    return (drawing: Drawing, scope: Scope) => bindTo(drawing, binding as never, scope);
  });

  const content = templateId ? findTemplate(templateId) : element;
  const drawContent = compileContent(content, findTemplate);

  return (scope) => {
    const drawing: Drawing = { tag: widget ?? element.localName, props: { ...props }, directives: [], drawContent };
    for (const bindTo of binders) bindTo(drawing, scope);
    const { tag, directives, children } = drawing;
    const drawn =
      typeof tag === 'string'
        ? h(tag, drawing.props, children ?? drawContent(scope))
        : h(tag, drawing.props, content.childElementCount ? { default: contentOfItem(drawContent, scope) } : undefined);
    return withDirectives(drawn, directives);
  };
}

/** Widgets hand the item to their content when they draw one for each. */
const contentOfItem =
  (drawContent: Draw, scope: Scope) =>
  (slot: { item?: unknown } = {}) =>
    drawContent('item' in slot ? new Scope(slot.item, scope) : scope);
