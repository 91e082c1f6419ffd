export const keysOf = (storage: Storage): string[] =>
  Array.from({ length: storage.length }, (_, index) => storage.key(index)!);

/** Keeps new values in memory. Old values in the browser's storage can still be read. */
export class PageStorage implements Storage {
  [name: string]: unknown;
  readonly #items = new Map<string, string>();
  readonly #before?: Storage;

  constructor(before?: Storage) {
    this.#before = before;
  }

  get length(): number {
    return this.#keys().length;
  }

  key(index: number): string | null {
    return this.#keys()[index] ?? null;
  }

  getItem(key: string): string | null {
    return this.#items.get(key) ?? this.#before?.getItem(key) ?? null;
  }

  setItem(key: string, text: string): void {
    // The new value is kept only in this page's memory. The old value must be removed from the browser's storage,
    // because otherwise it would come back after a reload.
    this.#before?.removeItem(key);
    this.#items.set(key, text);
  }

  removeItem(key: string): void {
    this.#before?.removeItem(key);
    this.#items.delete(key);
  }

  clear(): void {
    this.#before?.clear();
    this.#items.clear();
  }

  #keys(): string[] {
    return [...(this.#before ? keysOf(this.#before) : []), ...this.#items.keys()];
  }
}
