import { markRaw } from 'vue';

/** Registry of the application's own objects, for clinics' scripts, care protocols and partners' pages. */
export class PublicNames {
  /** objects that scripts reach as `vemo.client` */
  readonly client: Record<string, unknown> = markRaw({});
  /** objects that scripts reach as `vemo.core` */
  readonly core: Record<string, unknown> = markRaw({});

  /** Adds members to `vemo.client`. */
  ofClient(names: Record<string, unknown>): void {
    Object.assign(this.client, names);
  }

  /** Adds members to `vemo.core`, such as classes that scripts extend. */
  ofCore(names: Record<string, unknown>): void {
    Object.assign(this.core, names);
  }

  constructor(private readonly vemo: object) {}

  /** Adds members to `vemo`. `vemo` is reactive: without `markRaw`, scripts would get proxies in place of the
   *  application's own objects. */
  ofVemo(names: Record<string, object>): void {
    for (const [name, value] of Object.entries(names)) Object.assign(this.vemo, { [name]: markRaw(value) });
  }

  /** Adds further members to an object in `vemo`. */
  addTo(name: string, members: object): void {
    Object.assign((this.vemo as Record<string, object>)[name]!, members);
  }

  /** Adds global names, such as "$ps". */
  ofPage(names: Record<string, unknown>): void {
    Object.assign(globalThis, names);
  }
}
