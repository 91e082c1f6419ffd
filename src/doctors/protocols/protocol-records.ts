import { texts } from '../../localization';
import { goneElsewhere } from '../../shell/lifecycle/gone-elsewhere';
import { isRefused, RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { copyDate } from '../../shell/storage/copy-date';
import { personShown } from '../../shell/storage/person-shown';
import { plainCopy, RawService } from '../../toolkit';
import type { InstalledProtocol, ProtocolCatalogEntry, ProtocolItem } from './model/installed-protocol';
import { exchange, getClientItems, removeItem, unreadNotifications, withItems } from './model/items';

declare module '../../shell/user/user-data' {
  interface CustomData {
    /** true if the service offers care protocols */
    protocolsEnabled?: boolean;
  }
}

export type RecordNeeds = Pick<
  Services,
  | 'activeProfileService'
  | 'app'
  | 'cacheService'
  | 'dialogs'
  | 'navigation'
  | 'pageLife'
  | 'profileService'
  | 'recordSender'
  | 'reports'
  | 'requests'
  | 'serviceClock'
  | 'storageService'
  | 'user'
  | 'viewService'
>;

type ServerItems = Record<string, ProtocolItem[]>;

/** Storage key of a time. All items that the service added before this time are in the cached list. */
const SERVER_DATE = 'protocolsServerDate';

/** Manages the care protocols of the person shown, and the items recorded in them. Records are replaced, never
 *  changed. */
export abstract class ProtocolRecords extends RawService {
  allProtocols?: ProtocolCatalogEntry[];
  installedProtocols?: InstalledProtocol[];
  /** id of the person whose list `installedProtocols` is */
  #owner?: string;
  /** Time, by the server's clock, of the last change to the list before this window read it. This time is compared with
   *  the date from the service, to find out whether the list is still up to date. Null if the list of this person isn't
   *  cached on the device: such a list is read from the service each time. */
  #date: Date | null = null;
  /** Time, by the server's clock, at which the service last added items to the list. Only items that were added later
   *  are requested. */
  #serverDate: string | null = null;
  #read?: { owner: string; list: Promise<InstalledProtocol[]> };
  #isLeaving = false;

  constructor(protected readonly services: RecordNeeds) {
    super();
  }

  /** Updates the screen of the open protocol after the protocol's data has changed. */
  abstract updateCurrentProtocol(installed: InstalledProtocol[]): void;

  /** Resolves with the catalogue. Never rejects: without a connection, it resolves with the cached one. */
  async getAllProtocols(): Promise<ProtocolCatalogEntry[]> {
    if (!this.#isEnabled) return [];
    if (this.areAllProtocolsValid()) return this.allProtocols!;
    const { cacheService, requests } = this.services;
    const load = () => requests.getJSON<ProtocolCatalogEntry[]>('allProtocols');
    this.allProtocols = await cacheService.getInitialData('allProtocols', load, []);
    return this.allProtocols;
  }

  /** Resolves with the care protocols that have these keys. */
  async getProtocolsFor(keys: string[]): Promise<ProtocolCatalogEntry[]> {
    const offered = (await this.getAllProtocols()).filter(({ key }) => keys.includes(key));
    if (this.services.activeProfileService.isMainProfileActive()) return offered;
    // Protocols that aren't installed yet are offered only to the account holder.
    const installed = await this.getInstalledProtocols();
    return offered.filter(({ key }) => installed.some(({ protocolKey }) => protocolKey === key));
  }

  areAllProtocolsValid(): boolean {
    return Boolean(this.allProtocols) && this.services.cacheService.isObjectValidSafe('allProtocols');
  }

  /** Resolves with the installed protocols. If there is no connection to the service, it resolves with the protocols
   *  that were loaded last. Never rejects. */
  getInstalledProtocols(): Promise<InstalledProtocol[]> {
    if (!this.#isEnabled) return Promise.resolve([]);
    const owner = this.#activeId;
    if (this.#read?.owner === owner) return this.#read.list;
    const list = this.#readInstalled(owner).finally(() => {
      if (this.#read?.list === list) this.#read = undefined;
    });
    this.#read = { owner, list };
    return list;
  }

  /** Shows changes from other devices when the application returns to the foreground. */
  async followReturn(): Promise<void> {
    const known = this.installedProtocols;
    if (!known) return;
    const installed = await this.getInstalledProtocols();
    if (installed !== known) this.updateCurrentProtocol(installed);
  }

  areInstalledProtocolsValid(): boolean {
    const { cacheService } = this.services;
    // Checks the date of this window's own list, which is `#date`, and not the date in the cache. The date in the cache
    // can be newer, because all windows share the cache, and another window may have loaded the list again. With that
    // newer date, this window's old list would count as up to date.
    return Boolean(this.#listOf(this.#activeId)) && cacheService.isObjectValidSafe('installedProtocols', this.#date);
  }

  /** Makes the next call of `getInstalledProtocols` read the list from the server. The cached list stays for use
   *  without a connection. */
  forgetInstalled(): void {
    this.#read = undefined;
    this.services.cacheService.outdate('installedProtocols');
  }

  /** Installs a protocol that has its own tab, without asking the patient. */
  installTabProtocol({ key }: { key: string }): Promise<InstalledProtocol> {
    return this.install(key, {});
  }

  /** Removes a protocol, and then leaves its screen. */
  removeProtocol({ _id: id, protocolKey }: InstalledProtocol): Promise<void> {
    return this.leaveAfter(1, async () => {
      const owner = this.#activeId;
      const { recordSender, requests } = this.services;
      await recordSender.change({
        about: `${owner}/${protocolKey}`,
        what: { isInstalled: false },
        send: () => requests.postJSON(`removeProtocol/${encodeURIComponent(protocolKey)}`, {}, { person: owner }),
        find: async () => ((await this.#findStored((app) => app.protocolKey === protocolKey, owner)) ? undefined : {}),
      });
      await this.#change(owner, (installed) => installed.filter(({ _id }) => _id !== id));
    });
  }

  /** Records items in a protocol. Pass `owner` if the user may have switched to another person meanwhile. */
  async recordItems(protocolId: string, items: readonly ProtocolItem[], owner = this.#activeId): Promise<void> {
    const { recordSender, requests } = this.services;
    const isInstalled = () =>
      this.#findStored(({ _id }) => _id === protocolId, owner).then(
        (app) => Boolean(app),
        () => true,
      );
    const recording = recordSender.send({
      what: ['items', protocolId, items],
      // Ids are made once and sent with every try (idempotency). They show whether an earlier try has arrived.
      before: () => {
        const stamp = { dateCreated: this.services.serviceClock.now().toISOString(), language: texts._language };
        return items.map((item) => ({ ...plainCopy(item), ...stamp, id: crypto.randomUUID() }));
      },
      send: async (stamped) => {
        await requests.postJSON(`addProtocolItems/${protocolId}`, { items: stamped }, { person: owner });
        return stamped;
      },
      find: async (stamped) => ((await this.#hasArrived(protocolId, stamped, owner)) ? stamped : undefined),
    });
    const recorded = await recording.catch(async (error) => {
      throw (isRefused(error) && (await goneElsewhere(error, isInstalled, this.services))) || error;
    });
    await this.#change(owner, (installed) =>
      replaceById(installed, protocolId, ({ clientItems }) => ({ clientItems: getClientItems(clientItems, recorded) })),
    );
  }

  /** Adds the items of `added` to those of `existing`, and returns the new list. An item of the type "remove" in
   *  `added` contains the ids of older items. These are left out. */
  getClientItems(existing: ProtocolItem[] | undefined, added: ProtocolItem[]): ProtocolItem[] {
    return getClientItems(existing, added);
  }

  /** Removes items from the array itself, not from a copy. */
  removeItem(items: ProtocolItem[], ids: string[]): void {
    items.splice(0, items.length, ...removeItem(items, ids));
  }

  markNotifications(items: ProtocolItem[], unread: boolean): void {
    for (const item of items) item.unread = unread;
  }

  async readNotifications(protocolId: string, componentId?: string): Promise<void> {
    const owner = this.#activeId;
    const installed = await this.getInstalledProtocols();
    const protocol = installed.find(({ _id }) => _id === protocolId);
    if (protocol) await this.readProtocolNotifications(protocol, installed, componentId, owner);
  }

  /** Marks the notifications of one component as read. If `componentId` is missing, the notifications that belong to no
   *  component are marked instead. */
  async readProtocolNotifications(
    protocol: InstalledProtocol,
    installed: InstalledProtocol[],
    componentId?: string,
    owner = this.#activeId,
  ): Promise<void> {
    const news = unreadNotifications(protocol, componentId);
    if (!news.length) return;
    await this.updateNotifications(installed, protocol, news, false, owner);
    try {
      const path = `readProtocolNotifications/${protocol._id}` as const;
      await this.services.requests.postJSON(path, { componentId }, { person: owner });
    } catch {
      // Rolls back: the notifications are unread again, and the badge counts them.
      await this.updateNotifications(installed, protocol, news, true, owner);
    }
  }

  /** Marks notifications as read or unread. `_installed` is ignored: a clinic's script may pass an old list. */
  updateNotifications(
    _installed: InstalledProtocol[],
    { _id }: InstalledProtocol,
    items: ProtocolItem[],
    unread: boolean,
    owner = this.#activeId,
  ): Promise<void> {
    const marked = plainCopy(items);
    this.markNotifications(marked, unread);
    return this.#change(owner, (installed) =>
      replaceById(installed, _id, ({ serverItems }) => ({ serverItems: exchange(serverItems, marked) })),
    );
  }

  /** Reads the items that the service has added, after a notification about them. */
  async refreshNotifications(): Promise<void> {
    const owner = this.#activeId;
    // The request that is running may have started too early to include these items. So they are read after it has
    // ended.
    await this.#read?.list;
    this.services.cacheService.outdate('serverProtocols');
    await this.#change(owner, (installed) => installed);
  }

  /** Runs `work`, and then goes back by `screens` screens, unless the user has left them already. A second call does
   *  nothing while the first one is running. */
  protected async leaveAfter(screens: number, work: () => Promise<unknown>): Promise<void> {
    if (this.#isLeaving) return;
    this.#isLeaving = true;
    const { dialogs, navigation, viewService } = this.services;
    const screen = viewService.getCurrentViewModel()!;
    try {
      await navigation.guardSlowPromise(work());
      viewService.leave(screen, screens);
    } catch (error) {
      void dialogs.showMessage(error);
    } finally {
      this.#isLeaving = false;
    }
  }

  protected async install(key: string, provider: object): Promise<InstalledProtocol> {
    const owner = this.#activeId;
    const { recordSender, requests } = this.services;
    const path = `installProtocol/${encodeURIComponent(key)}` as const;
    const added = await recordSender.send({
      about: `${owner}/${key}`,
      what: ['app', owner, key],
      before: () => undefined,
      send: () => requests.postJSON<InstalledProtocol>(path, provider, { person: owner }),
      find: () => this.#findStored(({ protocolKey }) => protocolKey === key, owner),
    });
    // If the list was read after the installation, it already contains the protocol.
    await this.#change(owner, (installed) =>
      installed.some(({ _id }) => _id === added._id) ? installed : [...installed, added],
    );
    return added;
  }

  get #isEnabled(): boolean {
    return Boolean(this.services.user.customData.protocolsEnabled);
  }

  get #activeId(): string {
    return personShown(this.services);
  }

  async #readInstalled(owner: string): Promise<InstalledProtocol[]> {
    const { activeProfileService, cacheService, storageService } = this.services;
    let isFromServer = false;
    const isKnown = this.areInstalledProtocolsValid();
    const load = async () => {
      const start = copyDate('serverProtocols', this.services).toISOString();
      const list = await this.#readStored(owner);
      isFromServer = true;
      storageService.setItem(SERVER_DATE, start);
      return list;
    };
    // `known` is the list in memory. `getInitialData` returns it if the service can't be reached and the device has no
    // cached list. That happens with family members, because their protocols aren't cached.
    const known = this.#listOf(owner) ?? [];
    const installed = isKnown ? known : await cacheService.getInitialData('installedProtocols', load, known);
    if (owner !== this.#activeId) return installed;
    if (!isKnown) {
      this.#date = activeProfileService.isMainProfileActive() ? cacheService.dateOfRead(installed) : null;
      this.#serverDate = storageService.getItem(SERVER_DATE);
    }
    this.#hold(installed);
    if (!isFromServer) await this.#addServerItems(owner);
    return this.#listOf(owner) ?? installed;
  }

  /** Reads the items that the service has added since the last read. */
  async #addServerItems(owner: string): Promise<void> {
    const { profileService, reports, requests, storageService, user } = this.services;
    const [changed, known] = [user.dates.serverProtocols, this.#serverDate];
    if (!changed || !known || new Date(changed) <= new Date(known)) return;
    const start = copyDate('serverProtocols', this.services).toISOString();
    try {
      const added = await requests.getJSON<ServerItems>(`protocolServerItems/${encodeURIComponent(known)}`);
      const merged = this.#listOf(owner)?.map((protocol) => {
        const items = added[protocol._id];
        return items ? { ...protocol, serverItems: withItems(protocol.serverItems, items) } : protocol;
      });
      if (!merged) return;
      this.#hold(merged);
      this.#serverDate = start;
      await profileService.updateProtocols(merged, true, this.#date);
      storageService.setItem(SERVER_DATE, start);
    } catch (error) {
      // A failed request isn't reported, because the next read requests the same items again.
      if (!(error instanceof RequestError)) reports.trackError(error);
    }
  }

  async #findStored(isWanted: (app: InstalledProtocol) => boolean, owner: string) {
    return (await this.#readStored(owner)).find(isWanted);
  }

  #readStored(owner: string): Promise<InstalledProtocol[]> {
    return this.services.requests.getJSON('installedProtocols', { person: owner });
  }

  async #hasArrived(protocolId: string, items: ProtocolItem[], owner: string): Promise<boolean> {
    const kept = items.find(({ type }) => type !== 'remove');
    if (!kept) return false;
    const protocol = await this.#findStored(({ _id }) => _id === protocolId, owner);
    return Boolean(protocol?.clientItems?.some(({ id }) => id === kept.id));
  }

  /** Applies `change` to the list of installed protocols of the person `owner`. */
  async #change(owner: string, change: (installed: InstalledProtocol[]) => InstalledProtocol[]): Promise<void> {
    await this.getInstalledProtocols();
    // Reads the list only after the wait, because another change may replace it meanwhile.
    const known = this.#listOf(owner);
    // If another person is shown by now, the list of `owner` is no longer in memory and can't be changed here.
    if (!known) {
      // The device caches only the account holder's list. If `owner` is the account holder, the cached list lacks the
      // change too. So it is marked as outdated, and the next read asks the server.
      this.services.cacheService.outdate('installedProtocols');
      return;
    }
    const installed = change(known);
    this.#hold(installed);
    this.updateCurrentProtocol(installed);
    await this.services.profileService.updateProtocols(installed, false, this.#date);
  }

  /** Returns the list in memory, if it belongs to this person and this person is shown. */
  #listOf(owner: string): InstalledProtocol[] | undefined {
    return owner === this.#owner && owner === this.#activeId ? this.installedProtocols : undefined;
  }

  #hold(installed: InstalledProtocol[]): void {
    this.installedProtocols = installed;
    this.#owner = this.#activeId;
  }
}

const replaceById = (
  installed: InstalledProtocol[],
  id: string,
  change: (protocol: InstalledProtocol) => Partial<InstalledProtocol>,
): InstalledProtocol[] =>
  installed.map((protocol) => (protocol._id === id ? { ...protocol, ...change(protocol) } : protocol));
