import { texts } from '../../localization';
import { addNames } from '../../shell/helpers/add-names';
import type { ChildRestService, Filter, RestService, RestServices } from '../../shell/requests/rest-service';
import type { Services } from '../../shell/services';
import { PersonRecords } from '../../shell/storage/person-records';
import { PAST_PAGE, pastPage } from '../../shell/storage/preloaded-lists';
import type { Entity } from './base-item-view-model';
import { ChildRecords } from './child-records';
import { EntityModule } from './entity-module';
import { entityNames, tellWhenEmpty } from './names-for-scripts';

/** Record of a kind that a clinic's script has added. */
type ScriptRecord = Entity & Record<string, unknown>;

type Names = ReturnType<typeof entityNames>;

const capitalized = (name: string) => name.charAt(0).toUpperCase() + name.slice(1);

/** Creates `vemo.core.entityModuleBase`, with which scripts of clinics add their own kinds of records. */
export function createEntityModuleBase(services: Services) {
  const serviceOf = <Service>(name: string, ofPerson = services.server): Service => {
    const { server } = services.user as { server?: Record<string, unknown> };
    // A clinic's script can add its own functions for requests to `user.server`. If the application has functions of
    // the same name, they are used instead, because their error messages are better for the patient.
    return ((ofPerson as unknown as Record<string, unknown>)[name] ?? server?.[name]) as Service;
  };

  class EntityModuleBase extends EntityModule<ScriptRecord, ScriptRecord> {
    declare readonly entityName: string;
    declare readonly childEntityName: string;
    // These lines only declare the types of functions that `addNames` adds after the class.
    declare setCurrentEntity: Names['setCurrentEntity'];
    declare showEntity: Names['showEntity'];
    declare onEntityGroupHide: Names['onEntityGroupHide'];
    declare onLoadCachedEntities: Names['onLoadCachedEntities'];
    declare onLoadMoreAfterDelete: Names['onLoadMoreAfterDelete'];
    declare onLoadMoreOldEntities: Names['onLoadMoreOldEntities'];
    declare onLoadNewEntities: Names['onLoadNewEntities'];
    declare prepareActiveEntity: Names['prepareActiveEntity'];
    declare prepareOldEntity: Names['prepareOldEntity'];
    /** field of the record that contains its child records; by default `childEntityName` with an "s" at the end */
    declare readonly childCollection?: string;
    #active?: PersonRecords<ScriptRecord>;
    #past?: PersonRecords<ScriptRecord>;
    #children?: ChildRecords<ScriptRecord, ScriptRecord>;

    /** filter of the search in past records; empty without a search */
    #filter: Filter = {};
    capitalizedEntityName = '';
    capitalizedChildEntityName = '';
    childCollectionName = '';
    /** whether ended child records are hidden; read by lists that a clinic's script renders itself */
    completedEntitiesHidden = false;

    constructor() {
      super(services);
      this.init();
    }

    /** Prototype with the original methods. A script that has replaced a method can still call the original one:
     *  `vemo.core.entityModuleBase.fn.refresh.call(this)`. */
    static get fn(): EntityModuleBase {
      return EntityModuleBase.prototype;
    }

    static extend(members: object): typeof EntityModuleBase {
      // biome-ignore lint/complexity/noThisInStatic: what a script has extended can be extended again
      class Extended extends this {}
      Object.defineProperties(Extended.prototype, Object.getOwnPropertyDescriptors(members));
      return Extended;
    }

    /** Called by the constructor. A script that replaces `init` has to call `initData` and `initialize` itself. */
    init(): void {
      this.initData();
      this.initialize();
    }

    initData(): void {
      this.capitalizedEntityName = capitalized(this.entityName ?? '');
      this.capitalizedChildEntityName = capitalized(this.childEntityName ?? '');
      this.childCollectionName = this.#childField;
    }

    initialize(): void {
      // Waits for the constructor of the subclass, which may set `entityName`.
      queueMicrotask(() => void this.refresh());
      this.initializeWidgets();
    }

    /** Kind of the child records, such as "symptom". Tables of texts such as `completeText` have one text for each
     *  kind, and this name finds the right one. */
    get childEntityFriendlyName() {
      return this.childEntityName as 'symptom';
    }

    get oldEntities(): readonly ScriptRecord[] {
      return this.past.items;
    }

    getCacheKey(prefix: string): string {
      return `${prefix}${capitalized(this.entityName)}s`;
    }

    async refresh(): Promise<void> {
      const lists = [this.active, this.past];
      await Promise.all(lists.map((list) => list.refresh()));
      for (const list of lists)
        if (list.isUnread) this.onLoadCachedEntities(list === this.active);
        else this.onLoadNewEntities(list.items, list === this.active);
      this.initializeSpecificWidgets();
    }

    /** Searches the past records. An empty text ends the search. */
    async setFilter({ value }: { value: string }): Promise<void> {
      const text = value.trim();
      this.#filter = text ? this.prepareOldEntitiesFilter({ $regex: text, $options: 'i' }) : {};
      await this.past.refresh();
    }

    filterKeyDown({ key }: { key: string }, input: { value: string }): void {
      if (key === 'Enter') void this.setFilter(input);
    }

    showHideCompleted(): void {
      this.completedEntitiesHidden = !this.completedEntitiesHidden;
    }

    navigateToEntity({ dataItem }: { dataItem: ScriptRecord }): void {
      this.showEntity(dataItem);
      services.navigation.navigateWithReplace(`#tabstrip-${this.entityName}-view`);
    }

    editListEntity(): void {
      this.navigateToEntity(this.currentEntityOptions as { dataItem: ScriptRecord });
    }

    deleteListEntity(): void {
      void this.deleteEntity(this.currentEntityOptions!.dataItem as ScriptRecord);
    }

    async showMoreOldEntities(_event?: unknown, done?: () => void): Promise<void> {
      if (await this.succeeds(this.past.readMore())) done?.();
    }

    canAddNewEntity(): boolean {
      return services.user.canWrite;
    }

    /** Adds a record to the list of active records. The service has created this record already. */
    async addEntityToCollection(record: ScriptRecord): Promise<void> {
      await this.active.add(async () => record);
    }

    /** Asks when the shown record ended, and marks it as ended. */
    async markEntityAsComplete(): Promise<void> {
      const { currentEntity: record } = this;
      if (!record || services.dialogs.checkForOffline()) return;
      const date = await this.entityDateManager.completeEntity(textOf(texts.completeText, this.entityName));
      if (date) await this.markEntityAsCompleteFinal(record, date);
    }

    async markEntityAsCompleteFinal(record: ScriptRecord, date: Date): Promise<void> {
      const dateCompleted = date.toISOString();
      const end = { isActive: false, dateCompleted, dateUpdated: dateCompleted };
      const ending = this.active.remove(record._id, () => this.#service.updateOne(record._id, end));
      this.currentEntity = undefined;
      if (!(await this.saves(ending))) return;
      void this.past.refresh();
      this.onEntityCompleted(record);
    }

    async deleteClientEntity(): Promise<void> {
      const { currentEntity: record } = this;
      const question = textOf(texts.permanentDelete, this.entityName);
      if (record && (await services.dialogs.showConfirm(question))) await this.deleteEntity(record);
    }

    /** Deletes a record without asking. The user has been asked before, or has chosen "Delete" on the record's row. */
    async deleteEntity(record: ScriptRecord): Promise<boolean> {
      if (services.dialogs.checkForOffline()) return false;
      const list = record.isActive ? this.active : this.past;
      const deleting = list.remove(record._id, () => this.#service.deleteOne(record._id));
      this.onEntityDeleting(record);
      if (!(await this.deletes(deleting))) {
        this.onEntityDeleteFailed();
        return false;
      }
      this.onEntityDeleted(record);
      if (!record.isActive && !list.items.length && list.hasMore) {
        await this.succeeds(list.readMore());
        this.onLoadMoreAfterDelete();
      }
      return true;
    }

    async recreateChildEntity({ name }: ScriptRecord, date: Date, done?: (child: ScriptRecord) => void): Promise<void> {
      await this.createChildEntity({ name, isActive: true, dateCreated: date.toISOString() }, done);
    }

    // Hooks, which scripts can replace with their own functions.

    initializeWidgets(): void {}
    initializeSpecificWidgets(): void {}
    addNewEntity(): void {}
    createEntity(): void {}
    recreateEntity(): void {}
    onEntityCompleted(_record: ScriptRecord): void {}
    onEntityDeleting(_record: ScriptRecord): void {}
    onEntityDeleteFailed(): void {}
    onEntityDeleted(_record: ScriptRecord): void {}
    prepareChildEntity(_child: ScriptRecord): void {}
    /** Returns the filter with which past records are searched. `name` is a regular expression for the record's name,
     *  made from the text that the patient has typed. A script can replace this function to search in other fields. */
    prepareOldEntitiesFilter(name: object): Filter {
      return { name };
    }

    childrenOf(record: ScriptRecord): ScriptRecord[] {
      return (record[this.#childField] as ScriptRecord[] | undefined) ?? [];
    }

    protected find(id: string): ScriptRecord | undefined {
      return this.active.find(id) ?? this.past.find(id);
    }

    /** List of active records. Don't use it in the constructor: its cache key contains `entityName`, which a subclass
     *  may set later. */
    protected get active(): PersonRecords<ScriptRecord> {
      if (!this.#active) {
        this.#active = new PersonRecords<ScriptRecord>(services, {
          key: this.getCacheKey('active'),
          read: (server) => this.#readActive(server),
        });
        tellWhenEmpty(this.#active, () => this.onEntityGroupHide());
      }
      return this.#active;
    }

    protected get past(): PersonRecords<ScriptRecord> {
      const read = (skip: number) => this.#service.getWhere({ ...this.#filter, isActive: false }, pastPage(skip));
      if (!this.#past) {
        this.#past = new PersonRecords<ScriptRecord>(services, {
          read: () => read(0),
          page: { size: PAST_PAGE, read },
        });
        this.#past.bind('arriving', ({ page }) => this.onLoadMoreOldEntities(page));
        // An empty search result doesn't call `onEntityGroupHide`, because the past records are still there.
        tellWhenEmpty(this.#past, () => Object.keys(this.#filter).length || this.onEntityGroupHide());
      }
      return this.#past;
    }

    protected get children(): ChildRecords<ScriptRecord, ScriptRecord> {
      this.#children ??= new ChildRecords(
        services,
        this.active,
        (server) => serviceOf<ChildRestService<ScriptRecord>>(this.childEntityName, server),
        {
          readParents: (_id, server) => this.#readActive(server),
          read: (record) => this.childrenOf(record),
          write: (record, children) => ({ ...record, [this.#childField]: children }),
          decode: (child) => child,
          isSame: (child, wanted) => child.isActive && child.name === wanted.name,
        },
      );
      return this.#children;
    }

    #readActive(server?: RestServices): Promise<ScriptRecord[]> {
      return serviceOf<RestService<ScriptRecord>>(this.entityName, server).getWhere({ isActive: true });
    }

    get #childField(): string {
      return this.childCollection ?? `${this.childEntityName}s`;
    }

    get #service(): RestService<ScriptRecord> {
      return serviceOf(this.entityName);
    }
  }
  addNames(EntityModuleBase.prototype, entityNames(services));
  return EntityModuleBase;
}

/** Returns the text with this name from the table, or an empty text if there is none. `name` can be any string, because
 *  a clinic's scripts can add their own kinds of records, and put the texts for them into the table. */
const textOf = (table: Record<string, string>, name: string): string => table[name] ?? '';
