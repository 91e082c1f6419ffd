import { untilLineIsFree } from './helpers/later';
import type { Services } from './services';

interface FeaturePart {
  /** names of other features whose services this feature's services use */
  needs?: string[];
  /** loads the feature's `services.ts`, and resolves with the function that creates the services */
  load: () => Promise<(services: Services) => void>;
}

type Create = (services: Services) => void;

/** Lazy loading of features' services. At the start, only the `register.ts` of each feature is loaded. */
export class FeatureParts {
  readonly #parts = new Map<string, FeaturePart>();
  readonly #codes = new Map<string, Promise<Create>>();
  readonly #made = new Map<string, Promise<void>>();

  constructor(private readonly services: Services) {}

  add(name: string, part: FeaturePart): void {
    this.#parts.set(name, part);
  }

  /** Loads the features `names` and the features that they need. Resolves when their services can be used. If loading
   *  fails, the next call tries again. */
  async ready(...names: string[]): Promise<void> {
    const inOrder: string[] = [];
    const asked = new Set<string>();
    for (const name of names) this.#collect(name, inOrder, asked);
    for (const name of inOrder) this.#load(name);
    // One after the other, because a new service may immediately use services of the features before it.
    for (const name of inOrder) await this.#make(name);
  }

  /** Loads all features that aren't loaded yet. Errors are ignored, because `ready` tries again when the feature is
   *  needed. */
  async fetchRest(): Promise<void> {
    await Promise.allSettled([...this.#parts.keys()].map((name) => this.ready(name)));
  }

  /** Prefetches all features, one after the other, whenever no other file is being loaded. */
  async fetchRestAhead(): Promise<void> {
    for (const name of this.#parts.keys()) {
      await untilLineIsFree();
      await this.ready(name).catch(() => {});
    }
  }

  /** Adds a feature to `inOrder`, after the features that it needs. */
  #collect(name: string, inOrder: string[], asked: Set<string>): void {
    // Prevents an endless recursion, because two features may need each other.
    if (asked.has(name)) return;
    asked.add(name);
    const part = this.#parts.get(name);
    if (!part) throw new Error(`There is no feature "${name}": its register.ts adds it to \`featureParts\`.`);
    for (const needed of part.needs ?? []) this.#collect(needed, inOrder, asked);
    inOrder.push(name);
  }

  #load(name: string): Promise<Create> {
    const running = this.#codes.get(name);
    if (running) return running;
    const code = this.#parts.get(name)!.load();
    this.#codes.set(name, code);
    code.catch(() => this.#codes.delete(name));
    return code;
  }

  #make(name: string): Promise<void> {
    const running = this.#made.get(name);
    if (running) return running;
    const made = this.#load(name).then((create) => create(this.services));
    this.#made.set(name, made);
    made.catch(() => this.#made.delete(name));
    return made;
  }
}
