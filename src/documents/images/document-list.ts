import { readDate } from '../../localization';
import type { Services } from '../../shell/services';
import { isHidden } from '../../shell/user/is-hidden';
import type { ImageRecord } from '../model/image-record';

const KEY = 'images';

type ListServices = Pick<Services, 'activeProfileService' | 'cacheService' | 'server' | 'user'>;

/** All of the person shown. What was recorded of their calls isn't among them. */
export const readDocuments = ({ server }: Pick<Services, 'server'>): Promise<ImageRecord[]> =>
  server.image.getWhere({ isRecording: { $ne: true } });

/** The documents of the person shown, newest first. Follows a change of the person by loading again. */
export class DocumentList {
  /** nothing until the first load */
  images?: ImageRecord[];
  /** when the service had them */
  #date: Date | null = null;
  #profileId?: string | null;
  #load?: { profileId: string | null; list: Promise<void> };

  constructor(
    private readonly services: ListServices,
    private readonly onRead: (images: ImageRecord[]) => void,
  ) {}

  /** The list that is held counts until the server has a newer change. Family members' lists aren't kept. */
  get isCurrent(): boolean {
    const { activeProfileService, cacheService } = this.services;
    const isOfMain = this.#isHeld && activeProfileService.isMainProfileActive();
    return isOfMain && cacheService.isObjectValidSafe(KEY, this.#date);
  }

  /** Of the person shown now, or nothing. */
  get held(): ImageRecord[] | undefined {
    return this.#isHeld ? this.images : undefined;
  }

  /** Answers an old copy, or nothing, when the server can't be reached. */
  async read(): Promise<ImageRecord[] | undefined> {
    if (isHidden(this.services.user, 'records')) return;
    const profileId = this.services.activeProfileService.getId();
    if (!this.isCurrent) {
      if (this.#load?.profileId !== profileId) this.#load = { profileId, list: this.#fetch(profileId) };
      await this.#load!.list;
    }
    // Another member of the family may be shown by now: the list of the one before must not pass for theirs.
    return profileId === this.services.activeProfileService.getId() ? this.held : this.read();
  }

  /** What changed on the server after a running load has begun is not in its answer. */
  async readAnew(): Promise<ImageRecord[] | undefined> {
    if (this.#load) {
      await this.#load.list;
      this.services.cacheService.invalidate(KEY);
      this.#date = null;
    }
    return this.read();
  }

  /** Puts a record in the place of the one with its id. */
  put(record: ImageRecord): void {
    if (!this.held) return;
    this.remove(record._id);
    this.held.push(record);
  }

  remove(id: string): void {
    if (this.held) this.images = this.held.filter(({ _id }) => _id !== id);
  }

  /** The copy keeps the date of its read: another device may have changed something in between. */
  async store(): Promise<void> {
    if (!this.held) return;
    sortByDate(this.held);
    await this.services.cacheService.restoreToCache(KEY, this.held, this.#date);
  }

  get #isHeld(): boolean {
    return this.images !== undefined && this.#profileId === this.services.activeProfileService.getId();
  }

  async #fetch(profileId: string | null): Promise<void> {
    const { activeProfileService, cacheService, server } = this.services;
    const load = () => readDocuments({ server });
    const images = await cacheService.getInitialData<ImageRecord[]>(KEY, load, []);
    if (this.#load?.profileId === profileId) this.#load = undefined;
    if (activeProfileService.getId() !== profileId) return;
    // Nothing was read, and the device has no copy.
    if (images.length === 0 && cacheService.isUnread(KEY)) return;
    this.#date = cacheService.dateOfRead(images);
    this.images = sortByDate(images);
    this.#profileId = profileId;
    this.onRead(images);
  }
}

const timeOf = ({ date }: ImageRecord): number => readDate(date)?.getTime() ?? 0;

/** Records of one time keep their order. */
const sortByDate = (images: ImageRecord[]): ImageRecord[] => images.sort((one, other) => timeOf(other) - timeOf(one));
