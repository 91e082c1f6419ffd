import { keysOf, PageStorage } from './page-storage';

/** In-memory fake of the browser's storage for tests. It counts as full when its values have more than `room`
 *  characters, and then throws like a real storage. */
export class FakeStorage extends PageStorage {
  constructor(public room = Number.POSITIVE_INFINITY) {
    super();
  }

  override setItem(key: string, text: string): void {
    const others = keysOf(this).map((name) => (name === key ? '' : this.getItem(name)));
    if (others.join('').length + text.length > this.room) throw new DOMException('Full', 'QuotaExceededError');
    super.setItem(key, text);
  }

  setCopy(key: string, text: string): void {
    this.setItem(key, text);
  }
}
