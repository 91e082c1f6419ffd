import { deviceKey, seal, unseal } from './record-key';
import { STORED_UNDER } from './stored-under';

/** Private and public key of the user, with the user's ids. A table in a hosted database has one such record for each
 *  identity (`id`). This device stores only a copy. */
export interface UserPrivateData {
  /** user's identity at the hosted identity service */
  id: string;
  vemoraUserId: string;
  privateKey: string;
  publicKey: string;
}

/** Cache of the private-key record on this device, encrypted in `localStorage`. */
export class PrivateKeyStore {
  /** Called after another window may have changed the record. */
  onChange?: () => void;
  /** All private keys that this page has ever had, also of former users. Error reports must not contain them. */
  readonly held = new Set<string>();
  private record: UserPrivateData | null = null;
  /** callbacks that wait for the record; undefined once it has been read */
  private waiting?: (() => void)[] = [];

  /** Reads the stored record. Await this before the page starts, because `read` returns null until then. */
  async open(): Promise<void> {
    const follow = () => void this.load().then(() => this.onChange?.());
    // Another tab has signed in or out. `key` is null if it has cleared the whole storage.
    addEventListener('storage', ({ key }) => {
      if (key === STORED_UNDER || key === null) follow();
    });
    // After a step back, Safari may show a page from its cache. That page has missed all storage events since it was
    // left.
    addEventListener('pageshow', ({ persisted }) => {
      if (persisted) follow();
    });
    await this.load();
    const { waiting = [] } = this;
    this.waiting = undefined;
    for (const work of waiting) work();
  }

  /** Runs `work` as soon as the record has been read. If it has been read already, runs `work` immediately. */
  whenOpen(work: () => void): void {
    if (this.waiting) this.waiting.push(work);
    else work();
  }

  /** Returns the record, or null if there is none. With `userId`, another user's record counts as missing. */
  read(userId?: string | number): UserPrivateData | null {
    // Checks the storage at each call: if another tab has removed the record, this page must not use it any longer.
    if (localStorage.getItem(STORED_UNDER) === null) return null;
    const isAnothers = userId !== undefined && String(this.record?.vemoraUserId) !== String(userId);
    return isAnothers ? null : this.record;
  }

  async write(record: UserPrivateData): Promise<void> {
    this.held.add(record.privateKey);
    localStorage.setItem(STORED_UNDER, await seal(JSON.stringify(record), await deviceKey()));
    this.record = record;
  }

  clear(): void {
    // If this page has no record, the stored one belongs to another window, which still uses it.
    if (this.record) localStorage.removeItem(STORED_UNDER);
    this.record = null;
  }

  private async load(): Promise<void> {
    const stored = localStorage.getItem(STORED_UNDER);
    const isPlain = stored?.startsWith('{') ?? false;
    const record = stored === null ? null : await this.parse(stored, isPlain);
    if (record) this.held.add(record.privateKey);
    // If the stored text was replaced during the decryption, this record is outdated. `write` or the next `storage`
    // event then sets the newer record.
    if (localStorage.getItem(STORED_UNDER) !== stored) return;
    this.record = record;
    // Encrypts a record that was stored as plain text. If the storage is full, the record stays plain text until there
    // is room.
    if (record && isPlain) await this.write(record).catch(() => {});
  }

  private async parse(stored: string, isPlain: boolean): Promise<UserPrivateData | null> {
    try {
      return JSON.parse(isPlain ? stored : await unseal(stored, await deviceKey()));
    } catch {
      // An unreadable record counts as missing: the user signs in again and gets a new copy.
      return null;
    }
  }
}
