import { CancellableEvent, ObservableObject } from '../../toolkit';
import type { Path } from './read-bindings';

type Members = Record<string, unknown>;

/** What a handler gets for an event of markup. */
export class MarkupEvent extends CancellableEvent {
  /** the control that holds the binding */
  readonly button: HTMLElement;
  readonly sender: { element: HTMLElement };

  constructor(
    readonly event: Event,
    /** the item of the list in which the control stands, else the view model */
    readonly data: unknown,
  ) {
    super();
    this.button = event.currentTarget as HTMLElement;
    this.sender = { element: this.button };
  }
}

/** Elements lead to the window, and from there to everything. */
const isObject = (value: unknown): value is Members =>
  typeof value === 'object' && value !== null && !(value instanceof Node);

/** What view models work with, such as requests and keys, is nothing that markup may show or call. */
const isOutOfReach = (path: string) => /(^|\.)(services|constructor|__proto__)(\.|$)/.test(path);

/** Where markup finds its names: in the item of a list first, then in what lies around it. */
export class Scope {
  constructor(
    readonly model: unknown,
    private readonly around?: Scope,
  ) {}

  /** The value at the path; nothing where a step is missing. A method answers for itself. "this" is the item. */
  read({ path, argument }: Path): unknown {
    if (path === 'this') return this.model;
    const [owner, name] = this.#locate(path, this.#holder(path)?.model);
    const value = owner?.[name];
    return typeof value === 'function' ? value.call(owner, ...(argument === undefined ? [] : [argument])) : value;
  }

  write({ path }: Path, value: unknown): void {
    const model = this.#holder(path)?.model;
    const [owner, name] = this.#locate(path, model);
    if (model instanceof ObservableObject) model.set(path, value);
    else if (owner) owner[name] = value;
  }

  /** Handlers may also be functions of the page, such as `$ms.execute`. They are looked up when something happens, since
   *  scripts of editions replace them. */
  run({ path }: Path, event: unknown): void {
    const [owner, name] = this.#locate(path, this.#holder(path)?.model ?? globalThis);
    const handler = owner?.[name];
    if (typeof handler !== 'function') throw new Error(`Markup calls "${path}", which is no function`);
    handler.call(owner, event);
  }

  #holder(path: string): Scope | undefined {
    if (isOutOfReach(path)) return undefined;
    const first = path.split('.')[0]!;
    let scope: Scope | undefined = this;
    while (scope && !(isObject(scope.model) && first in scope.model)) scope = scope.around;
    return scope;
  }

  #locate(path: string, model: unknown): [owner: Members | undefined, name: string] {
    const keys = path.split('.');
    const name = keys.pop()!;
    const owner = keys.reduce<unknown>((value, key) => (isObject(value) ? value[key] : undefined), model);
    return [isObject(owner) ? owner : undefined, name];
  }
}
