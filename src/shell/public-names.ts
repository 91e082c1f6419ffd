import { markRaw } from 'vue';

/** Where features publish what scripts of sites and editions, care protocols and partners' pages may call. These are the
 *  objects that the application works with: whoever replaces a function changes the application. */
export class PublicNames {
  /** `vemo.client` */
  readonly client: Record<string, unknown> = markRaw({});
  /** `vemo.core` */
  readonly core: Record<string, unknown> = markRaw({});

  /** Members of `vemo.client`. */
  ofClient(names: Record<string, unknown>): void {
    Object.assign(this.client, names);
  }

  /** Members of `vemo.core`, such as classes that scripts extend. */
  ofCore(names: Record<string, unknown>): void {
    Object.assign(this.core, names);
  }

  constructor(private readonly vemo: object) {}

  /** Members of `vemo`, as they are: a script's own object in place of one counts for the application too. */
  ofVemo(names: Record<string, object>): void {
    for (const [name, value] of Object.entries(names)) Object.assign(this.vemo, { [name]: markRaw(value) });
  }

  /** More members of one that is there. */
  addTo(name: string, members: object): void {
    Object.assign((this.vemo as Record<string, object>)[name]!, members);
  }

  /** Names of the page itself, such as "$ps". */
  ofPage(names: Record<string, unknown>): void {
    Object.assign(globalThis, names);
  }
}
