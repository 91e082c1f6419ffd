import { PageStorage } from '../../platform/storage/page-storage';

/** The browser's storage in memory. While `isFull`, it refuses every write. */
export class FakeStorage extends PageStorage {
  isFull = false;

  override setItem(key: string, text: string): void {
    if (this.isFull) throw new DOMException('Full', 'QuotaExceededError');
    super.setItem(key, text);
  }
}
