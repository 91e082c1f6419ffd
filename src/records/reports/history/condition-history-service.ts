import { calendar, formatDate, parseDate, texts } from '../../../localization';
import { getDecodedValue } from '../../../shell/helpers/character-references';
import { offlineError } from '../../../shell/requests/request-error';
import type { Filter, ListOptions, RestServices } from '../../../shell/requests/rest-service';
import type { Services } from '../../../shell/services';
import type { Condition } from '../../model/condition';
import type { HistoryAction } from '../../model/history';
import { type ActionGroup, ActionTypeGroups, actionGroups } from './action-types';

/** Fields of a condition that the reports need. */
export type ListedCondition = Pick<
  Condition,
  '_id' | 'name' | 'dateCreated' | 'dateUpdated' | 'dateCompleted' | 'isActive'
>;

const CONDITIONS = 'allConditions';
const DAY_FORMAT = 'd MMMM, yyyy';

/** Returns a copy of a condition for a report, with its decoded name. A condition without a name is called "Unknown
 *  condition". */
export const named = <Item extends ListedCondition>(condition: Item): Item => ({
  ...condition,
  name: getDecodedValue(condition.name) || texts.unknownCondition,
});

const dayText = (date: string) => formatDate(parseDate(date)!, DAY_FORMAT);

/** Reads the conditions and events of the history report, and holds its options. */
export class ConditionHistoryService {
  conditions: ListedCondition[] = [];
  selectedCondition?: ListedCondition;
  /** 1: oldest first, -1: newest first */
  sortOrder: 1 | -1 = -1;
  readonly pageSize = 50;
  skip = 0;
  selectedActions: Record<ActionGroup, boolean> = { conditions: true, symptoms: true, treatments: true, vitals: true };

  /** Entity services for the person whose conditions are in the report. Stored here, because `services.server` changes
   *  when the user switches to another person. */
  private readonly server: RestServices;

  constructor(private readonly services: Pick<Services, 'cacheService' | 'server'>) {
    this.server = services.server;
  }

  async fetchConditions(): Promise<ListedCondition[]> {
    const { cacheService } = this.services;
    const read = () => this.server.condition.getAll({ select: '_id name dateCreated dateUpdated isActive' });
    const conditions = await cacheService.getInitialData<ListedCondition[]>(CONDITIONS, read, []);
    const problem = cacheService.problemOf(CONDITIONS);
    if (problem) throw problem === texts.notShared ? problem : offlineError();
    this.conditions = conditions.map(named);
    return this.conditions;
  }

  /** Reads one page of events, by default the one that follows the first `this.skip` events. */
  fetchActions(paging = this.getParameters().paging): Promise<HistoryAction[]> {
    return this.server.action.getWhere(this.createFilter(), { ...this.getParameters(), paging });
  }

  latestCondition(): ListedCondition | undefined {
    return this.conditions.reduce<ListedCondition | undefined>(
      (latest, condition) => (latest && latest.dateUpdated >= condition.dateUpdated ? latest : condition),
      undefined,
    );
  }

  getConditionPeriod({ dateCreated, dateUpdated, isActive }: ListedCondition): string {
    return `${dayText(dateCreated)} - ${isActive ? texts.today : dayText(dateUpdated)}`;
  }

  getConditionDescription(condition: ListedCondition): string {
    const state = condition.isActive ? texts.current : texts.past;
    return `${state} ${texts.condition} (${this.getConditionPeriod(condition)})`;
  }

  createFilter(): Filter {
    const { _id, dateCreated, dateCompleted, dateUpdated, isActive } = this.selectedCondition!;
    const codes = actionGroups.flatMap((group) => (this.selectedActions[group] ? ActionTypeGroups[group] : []));
    const ofCondition = { 'details.conditionId': { $objectId: _id }, type: { $in: codes } };
    if (!this.selectedActions.vitals) return { $or: [ofCondition] };
    // Events of vital signs and lab results belong to no condition. So the report includes all of them between the
    // start and the end of the condition.
    const start = parseDate(dateCreated)!;
    const end = parseDate(dateCompleted ?? (isActive ? null : dateUpdated)) ?? calendar.now();
    start.setHours(0, 0, 0, 0);
    end.setHours(23, 59, 59, 0);
    const date = { $gte: start.toISOString(), $lte: end.toISOString() };
    return { $or: [ofCondition, { type: { $in: ActionTypeGroups.vitals }, date }] };
  }

  getParameters(): ListOptions {
    const { pageSize, skip, sortOrder } = this;
    return { sort: { field: 'date', order: sortOrder }, paging: { skip, limit: pageSize } };
  }
}
