import { config } from '../config';
import { texts } from '../localization';
import { GrowingPause } from '../shell/helpers/growing-pause';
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
    /** The device's copy of the connections. It is there before the service that owns them. */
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
  /** What the service says of some of them now, whoever has asked. */
  sharesRead: { shares: StoredShare[] };
}

const isSame = (share: Share, id: string): boolean => String(share._id) === String(id);

/** Owns the patient's connections: one list for the whole family, in memory and on the device. */
export class ShareService extends RawService<ShareEvents> {
  readonly dataVisibilityTypes = DataVisibility;
  /** none before the first read */
  shares?: StoredShare[];
  /** why nothing is known of them: the service can't be reached, and the device has no copy */
  problem?: string;
  /** The last read has failed: the service may have newer ones. */
  isBehind = false;
  readonly cacheExtended: LastItemCache<StoredShare>;
  /** of the device's copy that `shares` were read from */
  version?: string;
  #read?: Promise<StoredShare[]>;
  /** What changed while a list was on its way: the list may have been made before. */
  #changesDuringRead: (() => void)[] = [];

  constructor(private readonly services: Needs) {
    super();
    this.cacheExtended = services.shareList;
  }

  /** Never rejects: without the server the known list stands in. */
  async getShares(): Promise<StoredShare[]> {
    if (this.shares && this.sharesValid()) return this.shares;
    this.#read ??= this.#readList().finally(() => {
      this.#read = undefined;
    });
    return this.#read;
  }

  /** Rejects when nothing is known of them: an unread list must not pass for an empty one. */
  async getKnownShares(): Promise<StoredShare[]> {
    const shares = await this.getShares();
    if (this.problem) throw new RequestError(this.problem, 0);
    return shares;
  }

  /** The list is what the server has. Another window may have read a newer one, which is on the device then. */
  sharesValid(): boolean {
    return this.cacheExtended.isObjectValid() && this.cacheExtended.version === this.version;
  }

  getShare(shareId: string): StoredShare | undefined {
    return this.shares?.find((share) => isSame(share, shareId));
  }

  async readShare(shareId: string): Promise<StoredShare> {
    return this.addShare((await this.services.server.share.getOne(shareId)) as StoredShare);
  }

  /** Stores a new connection under the name of its person. */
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
        // The doctor's page doesn't know of it yet.
        void pageLife.catchUp();
        throw conflictError(texts.requestAlreadySent);
      },
      send: () => server.share.add(share),
      read: () => server.share.getAll(),
      isWanted,
    });
    return this.addShare(stored as StoredShare);
  }

  /** Only a refusal means that the service has the old choice. After any other failure it is asked what it has. */
  async updateShare(shareId: string, fields: Partial<Share>): Promise<StoredShare> {
    try {
      return this.addShare((await this.services.server.share.updateOne(shareId, fields)) as StoredShare);
    } catch (error) {
      if (isRefused(error)) throw (await goneElsewhere(error, () => this.#has(shareId), this.services)) ?? error;
      void this.#assume(shareId, fields, untilSettled(error));
      throw error;
    }
  }

  /** Rejects when the doctor still owes an answer: then the conversation stays. */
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

  /** Takes a share that came from elsewhere, and answers the newest that is known of it. Before the first read there is no
   *  list to put it into. */
  addShare(share: StoredShare): StoredShare {
    let newest = share;
    this.#change(() => {
      const known = this.getShare(share._id);
      // Answers can overtake each other.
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

  /** What the list of conversations shows of the last message. */
  updateCachedDoctor(shareId: string, fields: Partial<AssociatedDoctor>): void {
    const share = this.getShare(shareId);
    if (!share?.associatedDoctor) return;
    Object.assign(share.associatedDoctor, fields);
    this.cacheExtended.updateCacheItem(share);
  }

  /** A link for others. */
  getShortIdUrl({ shortId }: Pick<Share, 'shortId'>): string {
    const { isNativeShell } = this.services.page;
    const domain = isNativeShell ? config.clientConfig.domainName : location.host.replace(/^www\./, '');
    return `${domain.includes('.com') ? 'https' : 'http'}://${domain}/h/${shortId}`;
  }

  /** As long as nobody knows, it has. */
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
      // A full device keeps nothing.
      const known = kept.length ? kept : this.shares;
      this.problem = known ? undefined : error instanceof RequestError ? error.message : texts.timeoutMessage;
      return known ?? [];
    }
  }

  /** Whoever reads "Do not share" must be able to rely on it: until the service can say what it has, the wider choice
   *  counts. The device keeps the old one, which the service's dates correct after a reload. */
  async #assume(shareId: string, fields: Partial<Share>, settled: Promise<void>): Promise<void> {
    const known = this.getShare(shareId);
    if (!known) return;
    const assumed = { ...known, ...widerShare(known, { ...known, ...fields }) };
    this.shares = this.shares!.map((share) => (share === known ? assumed : share));
    this.trigger('sharesRead', { shares: [assumed] });
    await settled;
    const pause = new GrowingPause();
    while (!(await this.readShare(shareId).catch(() => undefined))) await pause.wait();
  }

  #change(change: () => void): void {
    if (this.#read) this.#changesDuringRead.push(change);
    if (this.shares) change();
  }
}
