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

/** Returns a template of the page. Ignores other elements, because a user's text in them would run as code. */
const templateOfPage = (id: string): string | undefined =>
  document.querySelector(`template#${CSS.escape(id)}, script#${CSS.escape(id)}`)?.innerHTML;

/** Compiles markup from the service's developers to a render function. */
export function compileMarkup(markup: string, templates = new Map<string, string>()): Draw {
  const root = parse(markup, options);
  root.children = root.children.filter((node) => {
    if (node.type !== NodeTypes.ELEMENT || node.tag !== 'template') return true;
    const { id } = attributesOf(node);
    if (id) templates.set(id, sourceOf(node.children));
    return !id;
  });

  const contents: Draw[] = [];
  /** Compiles an element's content separately, for a list or a slot. Returns a tag that renders this content. */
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
  // Only the home page's security policy allows `new Function`.
  return new Function('Vue', '_own', code)(drawingFunctions, { ...helpers, contents });
}
