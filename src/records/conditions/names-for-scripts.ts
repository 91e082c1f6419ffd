/*
 * Puts functions on the condition module and its creator service under fixed names, and connects
 * the condition records to them. The new functions mostly delegate to the module's own functions,
 * which are therefore read before their names are overwritten. Severity changes, the filter of old
 * entities and the list hooks are looked up on the module at the moment of the call, so a function
 * that a script puts there later takes effect.
 */
import { format, texts } from '../../localization';
import { addNames } from '../../shell/helpers/add-names';
import type { Services } from '../../shell/services';
import { entityNames, tellWhenEmpty } from '../core/names-for-scripts';
import type { Condition, Symptom } from '../model/condition';
import type { Severity } from '../model/severity';
import { conditionListView } from './views';

const severities: Severity[] = [1, 2, 3, 4, 5];

/** Adds functions to the conditions module under the names that a clinic's scripts call or replace. */
export function publishConditionNames(services: Services): void {
  const { conditionRecords, dialogs, moduleService, navigation, viewService } = services;
  const module = moduleService.getModuleByName('condition')!;
  // Keeps the module's own functions before `Object.assign` below overwrites these names. Read
  // later, they would be the wrappers themselves, which would then call each other endlessly. They
  // are detached from the module here, so each call has to pass it as `this`.
  const { changeEntitySeverity, navigateToEntity, showEntity } = module;
  const names = entityNames(services, (_, condition) => condition && showEntity.call(module, condition as Condition));
  const list = () => viewService.getViewModel(conditionListView);

  /** Returns the name of the function that sets this severity. The application calls these functions by name, so that
   *  it uses a script's replacement if there is one. */
  const ofSeverity = (severity: Severity) => `changeEntitySeverity${severity}` as const;
  // Builds `changeEntitySeverity1` to `changeEntitySeverity5`. Each one passes its fixed number to
  // the module's original function.
  const changes = Object.fromEntries(
    severities.map((severity) => [ofSeverity(severity), () => changeEntitySeverity.call(module, severity)]),
  );

  const own = {
    ...changes,
    resetListViewScroller: () => navigation.resetCurrentViewScroller(),
    cancelCreate: () => navigation.goBack(2),
    cancelDetails: () => navigation.goBack(1),
    closeAddItemView: () => navigation.goBack(1),
    warnForMatchingItem(kind: 'symptom' | 'treatment') {
      void dialogs.showMessage(format(texts.alreadyAddedItem, texts[`${kind}Lower`]));
    },
    navigateToDefaultView: (_records: unknown, done = () => {}) => module.prepareDefaultView(done),
    addEntityToCollection: (condition: Condition) => conditionRecords.active.add(async () => condition),
    async setFilter({ value }: { value: string }) {
      // Without a view model for the list, the filter goes to a temporary object and the search is
      // skipped.
      Object.assign(list() ?? {}, { filter: value });
      await list()?.search();
    },
    filterKeyDown({ key }: { key: string }, input: { value: string }) {
      if (key === 'Enter') void own.setFilter(input);
    },
    symptomEditor: { openSymptom: (symptom: Symptom) => module.prepareChildEntity(symptom) },
  };
  addNames(module, own);
  addNames(module, names);
  Object.assign(module, {
    // Severity 3, for example, runs whatever `changeEntitySeverity3` is on the module at that
    // moment.
    changeEntitySeverity: (severity: Severity) => (module as unknown as typeof changes)[ofSeverity(severity)]!(),
    showEntity: names.showEntity,
    /** Opens a condition. Accepts the condition itself, or the event of a press on its row. */
    navigateToEntity(pressed: Condition | { dataItem: Condition }) {
      navigateToEntity.call(module, 'dataItem' in pressed ? pressed.dataItem : pressed);
    },
  });
  addNames(module.creatorService, {
    changeSymptomSeverity: (severity: Severity) => module.creatorService.changeSeverity(severity),
  });
  // Takes the records' own filter before the property is overwritten below. From then on the
  // records call the module's function of that name. Taken after the overwrite, the filter would
  // lead back to itself.
  const { prepareOldEntitiesFilter: filter } = conditionRecords;
  addNames(module, { prepareOldEntitiesFilter: filter });
  conditionRecords.prepareOldEntitiesFilter = (text) =>
    (module as unknown as { prepareOldEntitiesFilter: typeof filter }).prepareOldEntitiesFilter(text);
  followLists(conditionRecords, module as unknown as ListHooks);
}

type ListHooks = Pick<
  ReturnType<typeof entityNames>,
  'onEntityGroupHide' | 'onLoadCachedEntities' | 'onLoadMoreOldEntities' | 'onLoadNewEntities'
>;

/** Calls the hooks of scripts when the list of active or past conditions changes. */
function followLists({ active, past: { all: past } }: Services['conditionRecords'], hooks: ListHooks): void {
  for (const list of [active, past]) {
    // The second argument tells the lists apart: true for active conditions, false for past ones.
    list.bind('read', () => hooks.onLoadNewEntities(list.items, list === active));
    list.bind('unread', () => hooks.onLoadCachedEntities(list === active));
    tellWhenEmpty(list, () => hooks.onEntityGroupHide());
  }
  // The entries of a page are still in their stored form, so they are decoded before a hook gets
  // them.
  past.bind('arriving', ({ page }) => hooks.onLoadMoreOldEntities(page.map((stored) => past.decode(stored))));
}
