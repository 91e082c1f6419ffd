import { deviceKey, seal, unseal } from './record-key';
import { STORED_UNDER } from './stored-under';

/** Binds the user's key pair to the user and to the identity under which the key table keeps it. */
export interface UserPrivateData {
  /** identity of the hosted identity service */
  id: string;
  vemoraUserId: string;
  privateKey: string;
  publicKey: string;
}

/** The device's copy of the private-key record. All pages share it; it lies encrypted in local storage.
 *  Await `open` before the page starts: from then on `read` answers at once. */
export class PrivateKeyStore {
  /** Called after another window has changed the record. */
  onChange?: () => void;
  /** every private key that the page has had: an error can still quote one after its user has left */
  readonly held = new Set<string>();
  private record: UserPrivateData | null = null;
  /** what waits for the record; nothing any more once it has been read */
  private waiting?: (() => void)[] = [];

  async open(): Promise<void> {
    const follow = () => void this.load().then(() => this.onChange?.());
    // Another tab signed in or out; without a key it emptied the whole storage.
    addEventListener('storage', ({ key }) => {
      if (key === STORED_UNDER || key === null) follow();
    });
    // Safari shows a page that was left as it was, without the storage events that it has missed.
    addEventListener('pageshow', ({ persisted }) => {
      if (persisted) follow();
    });
    await this.load();
    const { waiting = [] } = this;
    this.waiting = undefined;
    for (const work of waiting) work();
  }

  /** At once when the record has been read, else then. */
  whenOpen(work: () => void): void {
    if (this.waiting) this.waiting.push(work);
    else work();
  }

  /** With a user's id: another user's record counts as missing. */
  read(userId?: string | number): UserPrivateData | null {
    // Whoever removes the stored text, in any tab, ends the record at that moment.
    if (localStorage.getItem(STORED_UNDER) === null) return null;
    const isAnothers = userId !== undefined && String(this.record?.vemoraUserId) !== String(userId);
    return isAnothers ? null : this.record;
  }

  async write(record: UserPrivateData): Promise<void> {
    this.held.add(record.privateKey);
    localStorage.setItem(STORED_UNDER, await seal(JSON.stringify(record), await deviceKey()));
    this.record = record;
  }

  /** A record that this page can't read is another window's, or has just come from there: it stays. */
  clear(): void {
    if (this.record) localStorage.removeItem(STORED_UNDER);
    this.record = null;
  }

  private async load(): Promise<void> {
    const stored = localStorage.getItem(STORED_UNDER);
    const isPlain = stored?.startsWith('{') ?? false;
    const record = stored === null ? null : await this.parse(stored, isPlain);
    if (record) this.held.add(record.privateKey);
    // Replaced while it was being opened: whoever did that brings the newer record.
    if (localStorage.getItem(STORED_UNDER) !== stored) return;
    this.record = record;
    // A full storage keeps the plain text until there is room.
    if (record && isPlain) await this.write(record).catch(() => {});
  }

  private async parse(stored: string, isPlain: boolean): Promise<UserPrivateData | null> {
    try {
      return JSON.parse(isPlain ? stored : await unseal(stored, await deviceKey()));
    } catch {
      // Unreadable counts as missing: the user signs in again and gets a new copy.
      return null;
    }
  }
}
