import { markRaw } from 'vue';

/** Where features publish what scripts of sites and editions, care protocols and partners' pages may call. These are the
 *  objects that the application works with: whoever replaces a function changes the application. */
export class PublicNames {
  /** `vemo.client` */
  readonly client: Record<string, unknown> = markRaw({});

  /** Members of `vemo.client`. */
  ofClient(names: Record<string, unknown>): void {
    Object.assign(this.client, names);
  }

  /** Names of the page itself, such as "$ps". */
  ofPage(names: Record<string, unknown>): void {
    Object.assign(globalThis, names);
  }
}
