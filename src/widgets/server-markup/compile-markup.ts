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

/** What translated markup calls. */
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

/** What "(item, index) in items" and "{ id } in items" call an item. */
const loopNames = ({ parseResult: { index, key, value } }: ForNode): string[] =>
  [value, key, index].flatMap((part) => part?.loc.source.match(/[\w$]+/g) ?? []);

const sourceOf = (nodes: TemplateChildNode[]) => nodes.map(({ loc }) => loc.source).join('');

/** Any other element with that id can hold what a user has typed, and the markup runs as code. */
const templateOfPage = (id: string): string | undefined =>
  document.querySelector(`template#${CSS.escape(id)}, script#${CSS.escape(id)}`)?.innerHTML;

/** Makes a function that draws the markup. The markup is code: it may hold all that Vue's templates may, and needs a page
 *  that allows it. In addition "data-role" names a widget, whose options are data attributes, and "data-bind" binds to the
 *  view model. A `<template>` with an id is for the lists that name it in "data-template". */
export function compileMarkup(markup: string, templates = new Map<string, string>()): Draw {
  const root = parse(markup, options);
  root.children = root.children.filter((node) => {
    if (node.type !== NodeTypes.ELEMENT || node.tag !== 'template') return true;
    const { id } = attributesOf(node);
    if (id) templates.set(id, sourceOf(node.children));
    return !id;
  });

  const contents: Draw[] = [];
  /** Names are looked up in the item first, so what is drawn for items is compiled by itself. */
  const drawContent: DrawContent = (element, names, id = attributesOf(element)['data-template']) => {
    const source = id ? (templates.get(id) ?? templateOfPage(id)) : sourceOf(element.children);
    if (source === undefined) throw new Error(`There is no template "${id}"`);
    const index = contents.push(compileMarkup(source, templates)) - 1;
    return `<markup-content ${names} :draw="_own.contents[${index}]" />`;
  };

  /** names of the `v-for` around each node: what is compiled by itself has to be told of them */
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
          // One that nobody understands is missing, and the rest of the screen is there.
          reportError(error);
          leaveOut(node);
        }
      },
    ],
  });
  return new Function('Vue', '_own', code)(drawingFunctions, { ...helpers, contents });
}
