import type { Filter, ListOptions, RestService } from '../requests/rest-service';
import type { ShellServices } from '../services';
import { isHidden } from '../user/is-hidden';

interface Entity {
  _id: string;
}

/** number of completed records that one request reads */
export const PAST_PAGE = 5;

/** Returns the options for reading completed records, the latest first. */
export const pastPage = (skip: number, select?: string): ListOptions => ({
  sort: { field: 'dateCompleted', order: -1 },
  paging: { skip, limit: PAST_PAGE },
  select,
});

/** fields of a completed condition that lists show */
export const PAST_CONDITION_FIELDS =
  'name isActive dateCreated dateUpdated dateCompleted notes.text notes.type notes.dateCreated notes.dateUpdated ' +
  'symptoms.isActive symptoms.name symptoms.severity symptoms.dateCreated symptoms.dateUpdated symptoms.dateCompleted';

const COMPLETED_TREATMENTS: ListOptions = {
  select:
    'conditionId conditionName dateCreated dateUpdated details conditionDateCreated isActive items.isActive items.name ' +
    'items.dateCreated items.dateUpdated items.dateCompleted items.type',
};

/** Lists of the health record that load at the start, so that their sections open without a wait. */
export class PreloadedLists {
  /** name of the entity service that reads each list */
  readonly entities = {
    activeConditions: 'condition',
    activeTreatments: 'treatment',
    oldConditions: 'condition',
    oldTreatments: 'treatment',
  } as const;

  constructor(
    private readonly services: Pick<
      ShellServices,
      'activeProfileService' | 'cacheService' | 'sectionService' | 'server' | 'user'
    >,
    private readonly isPageFilled: Promise<unknown>,
  ) {
    services.activeProfileService.bind('activeProfileChanged', () => services.user.data && this.#loadAll());
  }

  /** Loads all lists. Only the first call has an effect. */
  start(): void {
    if (this.services.user.data) return;
    this.services.user.data = {};
    this.#loadAll();
  }

  load(name: keyof typeof this.entities): void {
    const data = this.services.user.data!;
    if (name === 'activeConditions' || name === 'activeTreatments') {
      data[name] = this.#read(name, { isActive: true });
      return;
    }
    // Reads the completed conditions first, then their treatments. The treatments aren't read if another family member
    // is shown by then.
    const { activeProfileService } = this.services;
    const profileId = activeProfileService.getId();
    const conditions = this.#read('oldConditions', { isActive: false }, pastPage(0, PAST_CONDITION_FIELDS));
    data.oldConditions = conditions;
    data.oldTreatments = conditions.then((list) => {
      if (activeProfileService.getId() !== profileId) return [];
      const conditionId = { $in: list.map(({ _id }) => _id) };
      return this.#read('oldTreatments', { isActive: false, conditionId }, COMPLETED_TREATMENTS);
    });
  }

  /** Tries again to read the lists that couldn't be read. */
  loadUnread(): void {
    const names = Object.keys(this.entities) as (keyof typeof this.entities)[];
    for (const name of names) if (this.services.cacheService.isUnread(name)) this.load(name);
  }

  #loadAll(): void {
    this.load('activeConditions');
    this.load('activeTreatments');
    this.load('oldConditions');
  }

  async #read(name: keyof typeof this.entities, filter: Filter, options?: ListOptions): Promise<Entity[]> {
    const { cacheService, sectionService, user } = this.services;
    if (isHidden(user, 'records')) return [];
    // These lists can contain years of records. If the first screen doesn't show them, they are read after that screen
    // is filled.
    if (sectionService.currentSection !== 'condition') await this.isPageFilled;
    // Reads `server` after the wait, because it changes when the patient switches to another family member.
    const service = (this.services.server as unknown as Record<string, RestService<Entity>>)[this.entities[name]]!;
    return cacheService.getInitialData(name, () => service.getWhere(filter, options), []);
  }
}
