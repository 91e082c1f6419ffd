import type { Services } from './services';

interface FeaturePart {
  /** features whose services these ones call */
  needs?: string[];
  /** The feature's `services.ts`: it puts the services into the record. */
  load: () => Promise<(services: Services) => void>;
}

/** The services of features. Their code arrives when somebody first needs one, or quietly once the application is idle:
 *  the start carries only what `register.ts` of each feature says. */
export class FeatureParts {
  readonly #parts = new Map<string, FeaturePart>();
  readonly #loaded = new Map<string, Promise<void>>();

  constructor(private readonly services: Services) {}

  add(name: string, part: FeaturePart): void {
    this.#parts.set(name, part);
  }

  /** Resolves when the services of these features can be used. A load that failed is tried again by the next caller. */
  async ready(...names: string[]): Promise<void> {
    const all = new Set<string>();
    for (const name of names) this.#collect(name, all);
    await Promise.all([...all].map((name) => this.#load(name)));
  }

  /** Fetches all that nobody has asked for yet. Whoever needs a part that fails asks again and hears of it. */
  async fetchRest(): Promise<void> {
    await Promise.allSettled([...this.#parts.keys()].map((name) => this.#load(name)));
  }

  /** Two features may need each other: services read the others only when they are called. */
  #collect(name: string, all: Set<string>): void {
    if (all.has(name)) return;
    const part = this.#parts.get(name);
    if (!part) throw new Error(`There is no feature "${name}": its register.ts adds it to \`featureParts\`.`);
    all.add(name);
    for (const needed of part.needs ?? []) this.#collect(needed, all);
  }

  #load(name: string): Promise<void> {
    const running = this.#loaded.get(name);
    if (running) return running;
    const started = this.#parts
      .get(name)!
      .load()
      .then((create) => create(this.services));
    this.#loaded.set(name, started);
    started.catch(() => this.#loaded.delete(name));
    return started;
  }
}
