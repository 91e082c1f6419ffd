import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { askScript, ObservableObject } from '../../toolkit';
import { EntityDateManager } from './entity-date-manager';

/** `this` in the functions below: the module of one kind of health records, such as conditions. */
interface Module {
  currentEntity?: object;
  prepareActiveEntity(record: object): void;
  prepareOldEntity(record: object): void;
}

interface List {
  items: readonly unknown[];
  bind(event: 'changed', handler: () => void): unknown;
}

/** Calls `hide` when the last record of a list has disappeared. */
export function tellWhenEmpty(list: List, hide: () => void): void {
  let count = list.items.length;
  list.bind('changed', () => {
    const before = count;
    count = list.items.length;
    if (before && !count) hide();
  });
}

type Hook = (...facts: unknown[]) => void;
const nothing: Hook = () => {};

type Show = (module: Module, record?: object) => void;

const remember: Show = (module, record) => {
  module.currentEntity = record;
};

/** Returns functions that a clinic's scripts can call or replace on a module. */
export const entityNames = ({ app, dialogs }: Pick<Services, 'app' | 'dialogs'>, show = remember) => ({
  prepareActiveEntity: nothing,
  prepareOldEntity: nothing,
  onChildEntitySpecial: nothing,
  onEntityGroupHide: nothing,
  onLoadCachedEntities: nothing,
  onLoadMoreAfterDelete: nothing,
  onLoadMoreOldEntities: nothing,
  onLoadNewEntities: nothing,

  /** Makes `record` the current one, so that the module's other functions apply to it. Then calls the function that a
   *  clinic's script may have added for such a record: `prepareOldEntity` for a past one, or `prepareActiveEntity` for
   *  an active one (called by `setCurrentEntity`). */
  showEntity(
    this: Module & { setCurrentEntity(record: object): void },
    record?: { isActive: boolean },
    done?: () => void,
  ): void {
    if (record?.isActive) this.setCurrentEntity(record);
    else {
      show(this, record);
      if (record) askScript(() => this.prepareOldEntity(record));
    }
    done?.();
  },

  setCurrentEntity(this: Module, record: object): void {
    show(this, record);
    askScript(() => this.prepareActiveEntity(record));
  },

  setNewDateUpdated(item: object, date = new Date()): void {
    if (item instanceof ObservableObject) item.set('dateUpdated', date);
    else Object.assign(item, { dateUpdated: date.toISOString() });
  },

  showOfflineMode(): void {
    app.hideLoading();
    void dialogs.showMessage(texts.offlineModeMessage);
  },

  // Scripts may still call these functions. They do nothing, because the lists update themselves.
  prepareAddButtons: nothing,
  prepareChildEntityAddButtons: nothing,
  updateChildEntities: nothing,
});

type Answer = (date?: Date) => void;

/** Creates `vemo.core.entityDateManager`, which asks for a day and passes it to a callback. */
export const createDateManager = (services: Services) =>
  class {
    readonly #window = new EntityDateManager(services);

    completeEntity(title: string, done: Answer, cancel?: Answer): Promise<void> {
      return this.#tell(this.#window.completeEntity(title), done, cancel);
    }

    recreateEntity(title: string, done: Answer, cancel?: Answer): Promise<void> {
      return this.#tell(this.#window.recreateEntity(title), done, cancel);
    }

    unbindView(): void {
      this.#window.onCancel();
    }

    async #tell(question: Promise<Date | undefined>, done: Answer, cancel?: Answer): Promise<void> {
      const date = await question;
      if (date) done(date);
      else cancel?.();
    }
  };
