import type { Filter, ListOptions, RestService } from '../requests/rest-service';
import type { ShellServices } from '../services';
import { isHidden } from '../user/is-hidden';

interface Entity {
  _id: string;
}

/** How many records that have ended come at once. */
export const PAST_PAGE = 5;

/** The latest of them first. */
export const pastPage = (skip: number, select?: string): ListOptions => ({
  sort: { field: 'dateCompleted', order: -1 },
  paging: { skip, limit: PAST_PAGE },
  select,
});

/** what lists show of a condition that has ended */
export const PAST_CONDITION_FIELDS =
  'name isActive dateCreated dateUpdated dateCompleted notes.text notes.type notes.dateCreated notes.dateUpdated ' +
  'symptoms.isActive symptoms.name symptoms.severity symptoms.dateCreated symptoms.dateUpdated symptoms.dateCompleted';

const COMPLETED_TREATMENTS: ListOptions = {
  select:
    'conditionId conditionName dateCreated dateUpdated details conditionDateCreated isActive items.isActive items.name ' +
    'items.dateCreated items.dateUpdated items.dateCompleted items.type',
};

/** Lists of the health record that load with the start, so that their sections open at once. Whoever needs one takes
 *  the promise from the user's `data` each time: a newer list comes as a new promise. */
export class PreloadedLists {
  /** the entity service of each */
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
    // What is still on its way is about the person before.
    services.activeProfileService.bind('activeProfileChanged', () => services.user.data && this.#loadAll());
  }

  /** Only the first call does something. */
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
    // The completed treatments are those of the completed conditions, as long as the same member of the family is shown.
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

  /** Tries again what the server didn't answer. */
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
    // Years of an illness would keep any other first screen waiting.
    if (sectionService.currentSection !== 'condition') await this.isPageFilled;
    // Somebody else may be shown by now, whose copy it is. The health records type these services.
    const service = (this.services.server as unknown as Record<string, RestService<Entity>>)[this.entities[name]]!;
    return cacheService.getInitialData(name, () => service.getWhere(filter, options), []);
  }
}
