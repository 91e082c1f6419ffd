import { untilLineIsFree } from './helpers/later';
import type { Services } from './services';

interface FeaturePart {
  /** features whose services these ones call */
  needs?: string[];
  /** The feature's `services.ts`: it puts the services into the record. */
  load: () => Promise<(services: Services) => void>;
}

type Create = (services: Services) => void;

/** The services of features. Their code arrives when somebody first needs one, or quietly once the application is idle:
 *  the start carries only what `register.ts` of each feature says. */
export class FeatureParts {
  readonly #parts = new Map<string, FeaturePart>();
  readonly #codes = new Map<string, Promise<Create>>();
  readonly #made = new Map<string, Promise<void>>();

  constructor(private readonly services: Services) {}

  add(name: string, part: FeaturePart): void {
    this.#parts.set(name, part);
  }

  /** Resolves when the services of these features can be used. A load that failed is tried again by the next caller. */
  async ready(...names: string[]): Promise<void> {
    const inOrder: string[] = [];
    const asked = new Set<string>();
    for (const name of names) this.#collect(name, inOrder, asked);
    for (const name of inOrder) this.#load(name);
    // Whichever arrives first: services may listen to others from the moment they are made.
    for (const name of inOrder) await this.#make(name);
  }

  /** Fetches all that nobody has asked for yet. Whoever needs a part that fails asks again and hears of it. */
  async fetchRest(): Promise<void> {
    await Promise.allSettled([...this.#parts.keys()].map((name) => this.ready(name)));
  }

  /** The same, for when somebody needs it: part after part, each at a time when nothing else is fetched. */
  async fetchRestAhead(): Promise<void> {
    for (const name of this.#parts.keys()) {
      await untilLineIsFree();
      await this.ready(name).catch(() => {});
    }
  }

  /** Those that are needed come first. Two features may need each other: then one reads the other only when it is called. */
  #collect(name: string, inOrder: string[], asked: Set<string>): void {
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
