import { config } from '../config';
import { texts } from '../localization';
import { Backoff } from '../shell/helpers/backoff';
import { goneElsewhere } from '../shell/lifecycle/gone-elsewhere';
import { conflictError, isRefused, RequestError, untilSettled } from '../shell/requests/request-error';
import { serverOf } from '../shell/requests/server-of';
import type { Services } from '../shell/services';
import type { LastItemCache } from '../shell/storage/last-item-cache';
import { parseJson } from '../shell/storage/stored-value';
import { RawService } from '../toolkit';
import type { AssociatedDoctor } from './model/associated-doctor';
import { DataVisibility, type Share, type StoredShare } from './model/share';
import { personOf } from './rules/person-of';
import { widerShare } from './rules/wider-share';

declare module '../shell/services' {
  interface Services {
    shareService: ShareService;
    /** Device's cache of the connections. It is created before `shareService`, so that the list can be requested while
     *  that service's code is still loading. */
    shareList: LastItemCache<StoredShare>;
  }
}

type Needs = Pick<
  Services,
  | 'activeProfileService'
  | 'page'
  | 'pageLife'
  | 'requests'
  | 'recordSender'
  | 'reports'
  | 'server'
  | 'shareList'
  | 'user'
>;

interface ShareEvents {
  /** Triggered with all connections after the list was read, and with a single connection after that one was read or
   *  changed. */
  sharesRead: { shares: StoredShare[] };
}

const isSame = (share: Share, id: string): boolean => String(share._id) === String(id);

/** Manages the patient's connections: one list for the whole family, in memory and in the device's cache. */
export class ShareService extends RawService<ShareEvents> {
  readonly dataVisibilityTypes = DataVisibility;
  /** undefined before the first read */
  shares?: StoredShare[];
  /** error message if the service can't be reached and the device has no cached list */
  problem?: string;
  /** true if the last read has failed, so the service may have newer connections */
  isBehind = false;
  readonly cacheExtended: LastItemCache<StoredShare>;
  /** version of the cached list from which `shares` were read */
  version?: string;
  #read?: Promise<StoredShare[]>;
  /** Changes made while the list was being read. They are applied again afterwards, because the list may not have them
   *  yet. */
  #changesDuringRead: (() => void)[] = [];

  constructor(private readonly services: Needs) {
    super();
    this.cacheExtended = services.shareList;
  }

  /** Resolves with the connections. Never rejects: if they can't be read, resolves with the last known list, or with an
   *  empty one. */
  async getShares(): Promise<StoredShare[]> {
    if (this.shares && this.sharesValid()) return this.shares;
    this.#read ??= this.#readList().finally(() => {
      this.#read = undefined;
    });
    return this.#read;
  }

  /** Resolves with the connections. Rejects if they can't be read, so that a failure isn't mistaken for an empty
   *  list. */
  async getKnownShares(): Promise<StoredShare[]> {
    const shares = await this.getShares();
    if (this.problem) throw new RequestError(this.problem, 0);
    return shares;
  }

  /** Returns whether the list in memory is up to date. The versions differ if another window has written a newer list
   *  to the device's cache. */
  sharesValid(): boolean {
    return this.cacheExtended.isObjectValid() && this.cacheExtended.version === this.version;
  }

  getShare(shareId: string): StoredShare | undefined {
    return this.shares?.find((share) => isSame(share, shareId));
  }

  async readShare(shareId: string): Promise<StoredShare> {
    return this.addShare((await this.services.server.share.getOne(shareId)) as StoredShare);
  }

  /** Stores a new connection, and adds the name of the account holder or family member to whom it belongs. */
  async saveNewShare(share?: Share): Promise<StoredShare> {
    if (!share) {
      const reason = 'Please supply valid share';
      throw Object.assign(new Error(reason), { reason });
    }
    const { pageLife, recordSender, server } = this.services;
    const [profile] = await serverOf(personOf(share, this.services), this.services).profile.getAll();
    Object.assign(share, {
      firstName: profile?.firstName,
      lastName: profile?.lastName,
      language: texts._language,
    });
    const { associatedDoctor, childId } = share;
    const isWanted = (one: Share) =>
      one.associatedDoctor?.doctorId === associatedDoctor?.doctorId && (one.childId ?? '') === (childId ?? '');
    const stored = await recordSender.addToList({
      what: ['connection', associatedDoctor?.doctorId, childId],
      known: async () => {
        const stored = await server.share.getAll();
        if (!associatedDoctor?.doctorId || !stored.some(isWanted)) return stored;
        // Another device has already made this connection. `catchUp` reads it, so that the doctor's page shows it here
        // as well.
        void pageLife.catchUp();
        throw conflictError(texts.requestAlreadySent);
      },
      send: () => server.share.add(share),
      read: () => server.share.getAll(),
      isWanted,
    });
    return this.addShare(stored as StoredShare);
  }

  /** Changes a connection. If the service refuses the change, nothing is stored. After any other failure, the change
   *  may be stored or not, and `#assume` finds out. */
  async updateShare(shareId: string, fields: Partial<Share>): Promise<StoredShare> {
    try {
      return this.addShare((await this.services.server.share.updateOne(shareId, fields)) as StoredShare);
    } catch (error) {
      if (isRefused(error)) throw (await goneElsewhere(error, () => this.#has(shareId), this.services)) ?? error;
      void this.#assume(shareId, fields, untilSettled(error));
      throw error;
    }
  }

  /** Deletes a connection. Rejects if the doctor still has to answer the patient, because the conversation must stay
   *  then. */
  async deleteShare(shareId: string): Promise<void> {
    const reply = await this.services.server.share.deleteOne(shareId);
    if (parseJson<{ deletionProhibited?: boolean }>(reply)?.deletionProhibited)
      throw new RequestError(texts.cannotDeleteThreadErr, 400);
    this.#change(() => {
      if (!this.getShare(shareId)) return;
      this.shares = this.shares!.filter((share) => !isSame(share, shareId));
      this.cacheExtended.deleteCacheItem(shareId);
    });
  }

  /** Adds a connection to the list in memory, or updates it there. Returns the newest known version. */
  addShare(share: StoredShare): StoredShare {
    let newest = share;
    this.#change(() => {
      const known = this.getShare(share._id);
      // Responses can arrive in the wrong order, so an older record never replaces a newer one.
      if (known?.dateUpdated && share.dateUpdated && known.dateUpdated > share.dateUpdated) {
        newest = known;
        return;
      }
      this.shares = known ? this.shares!.map((one) => (one === known ? share : one)) : [...this.shares!, share];
      this.cacheExtended.updateCacheItem(share);
    });
    this.trigger('sharesRead', { shares: [newest] });
    return newest;
  }

  /** Updates fields of the connection's doctor, such as the number of unread messages, in memory and in the device's
   *  cache. */
  updateCachedDoctor(shareId: string, fields: Partial<AssociatedDoctor>): void {
    const share = this.getShare(shareId);
    if (!share?.associatedDoctor) return;
    Object.assign(share.associatedDoctor, fields);
    this.cacheExtended.updateCacheItem(share);
  }

  /** Returns the short link of a connection, which the patient can give to others. */
  getShortIdUrl({ shortId }: Pick<Share, 'shortId'>): string {
    const { isNativeShell } = this.services.page;
    const domain = isNativeShell ? config.clientConfig.domainName : location.host.replace(/^www\./, '');
    return `${domain.includes('.com') ? 'https' : 'http'}://${domain}/h/${shortId}`;
  }

  /** Resolves with whether the list of connections still contains `shareId`. Resolves with true if the list can't be
   *  read. */
  async #has(shareId: string): Promise<boolean> {
    const shares = await this.getShares();
    return Boolean(this.problem) || shares.some((share) => isSame(share, shareId));
  }

  async #readList(): Promise<StoredShare[]> {
    this.#changesDuringRead = [];
    try {
      this.shares = await this.cacheExtended.getItems();
      this.version = this.cacheExtended.version;
      for (const change of this.#changesDuringRead) change();
      this.problem = undefined;
      this.isBehind = false;
      this.trigger('sharesRead', { shares: this.shares });
      return this.shares;
    } catch (error) {
      if (!(error instanceof RequestError)) this.services.reports.trackError(error);
      this.isBehind = true;
      const kept = this.cacheExtended.getCachedItems();
      // The cache is empty if the device has no space left. Then the list in memory is used.
      const known = kept.length ? kept : this.shares;
      this.problem = known ? undefined : error instanceof RequestError ? error.message : texts.timeoutMessage;
      return known ?? [];
    }
  }

  /** After a failed change, shows all that the doctor might see, until the service tells what it has stored. */
  async #assume(shareId: string, fields: Partial<Share>, settled: Promise<void>): Promise<void> {
    const known = this.getShare(shareId);
    if (!known) return;
    // The screen must not say "Do not share" while the doctor may still see data.
    const assumed = { ...known, ...widerShare(known, { ...known, ...fields }) };
    // Changes only the list in memory, because the device's cache must not keep an assumption.
    this.shares = this.shares!.map((share) => (share === known ? assumed : share));
    this.trigger('sharesRead', { shares: [assumed] });
    await settled;
    const pause = new Backoff();
    while (!(await this.readShare(shareId).catch(() => undefined))) await pause.wait();
  }

  #change(change: () => void): void {
    if (this.#read) this.#changesDuringRead.push(change);
    if (this.shares) change();
  }
}
