import {
  type CompilerOptions,
  compile,
  type ForNode,
  NodeTypes,
  parse,
  type TemplateChildNode,
} from '@vue/compiler-dom';
import { isScriptAddress } from '../../shell/links/links';
import { cleanMarkup } from '../binders/clean-markup';
import { dateText, localText } from '../binders/shown-texts';
import * as drawingFunctions from './drawing-functions';
import { ownStyle } from './own-style';
import type { Draw } from './scope';
import { attributesOf, type DrawContent, leaveOut, translateElement } from './translate-element';

/** Functions that compiled markup calls. */
const helpers = {
  answer: (value: unknown, owner: unknown, item: unknown) =>
    typeof value === 'function' ? value.call(owner, item) : value,
  cleanMarkup,
  dateText,
  localText,
  ownStyle,
  openable: (address: unknown) => (isScriptAddress(String(address)) ? undefined : address),
};

const options: CompilerOptions = {
  onError({ message, loc }) {
    throw new Error(`This markup can't be compiled: ${message} "${loc?.source}"`);
  },
};

/** Returns the names that a `v-for` gives to its items: "item" and "index" for "(item, index) in items". */
const loopNames = ({ parseResult: { index, key, value } }: ForNode): string[] =>
  [value, key, index].flatMap((part) => part?.loc.source.match(/[\w$]+/g) ?? []);

const sourceOf = (nodes: TemplateChildNode[]) => nodes.map(({ loc }) => loc.source).join('');

/** Returns the content of a template on the page. Only `<template>` and `<script>` elements are used. Any other element
 *  with that id could contain text from a user, which would then run as code. */
const templateOfPage = (id: string): string | undefined =>
  document.querySelector(`template#${CSS.escape(id)}, script#${CSS.escape(id)}`)?.innerHTML;

/** Compiles markup to a render function. Markup can do everything that Vue's templates can. It can also have these
 *  attributes: "data-role" names a widget, whose options are data attributes. "data-bind" binds to the view model.
 *  "data-template" contains the id of a `<template>` for the items of a list. Markup runs as code, so the page's
 *  security policy must allow `eval`. */
export function compileMarkup(markup: string, templates = new Map<string, string>()): Draw {
  const root = parse(markup, options);
  root.children = root.children.filter((node) => {
    if (node.type !== NodeTypes.ELEMENT || node.tag !== 'template') return true;
    const { id } = attributesOf(node);
    if (id) templates.set(id, sourceOf(node.children));
    return !id;
  });

  const contents: Draw[] = [];
  /** Compiles the content of an element separately, for a list or for a slot of a widget. Returns a tag that renders
   *  this content. `names`: attributes of the tag, which set the scope. `id`: id of a template that replaces the
   *  element's own content. */
  const drawContent: DrawContent = (element, names, id = attributesOf(element)['data-template']) => {
    const source = id ? (templates.get(id) ?? templateOfPage(id)) : sourceOf(element.children);
    if (source === undefined) throw new Error(`There is no template "${id}"`);
    const index = contents.push(compileMarkup(source, templates)) - 1;
    return `<markup-content ${names} :draw="_own.contents[${index}]" />`;
  };

  /** Names from the `v-for` loops around each node. Content that is compiled separately gets them through its scope. */
  const loops = new WeakMap<object, string[]>();
  const { code } = compile(root, {
    ...options,
    nodeTransforms: [
      (node, { parent }) => {
        const names = loops.get(parent ?? node) ?? [];
        loops.set(node, node.type === NodeTypes.FOR ? [...names, ...loopNames(node)] : names);
        if (node.type !== NodeTypes.ELEMENT) return;
        const scope = names.length ? `$scope.with({ ${names.join(', ')} })` : '$scope';
        try {
          translateElement(node, { drawContent, scope });
        } catch (error) {
          // An element with an unknown binding is left out, so that the rest of the screen still appears.
          reportError(error);
          leaveOut(node);
        }
      },
    ],
  });
  return new Function('Vue', '_own', code)(drawingFunctions, { ...helpers, contents });
}
