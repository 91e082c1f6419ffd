import { texts } from '../../localization';
import { getDecodedValue } from '../../shell/helpers/character-references';
import { asOffline, isDenied, RequestError } from '../../shell/requests/request-error';
import type { RestServices } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { TreatmentItem } from '../model/treatment';
import { endOfDay } from './schedule-place';

/** Reads an item from the service, because another device may have changed it. Rejects if the item is gone. */
export async function readItem(
  { treatment }: Pick<RestServices, 'treatment'>,
  { conditionId, itemId }: { conditionId: string; itemId: string },
): Promise<TreatmentItem> {
  const [found] = await treatment.getWhere({ conditionId: { $objectId: conditionId } });
  const item = found?.items.find(({ _id }) => _id === itemId);
  if (!item) throw new RequestError(texts.serverErrorMessage, 404);
  return item;
}

const TAKEN = 120;

/** Resolves with the time at which the last dose was taken, or with undefined if that was on its planned day. */
export async function readTakenLate(
  { action }: Pick<RestServices, 'action'>,
  conditionId: string,
  { name, pastTimes = [] }: TreatmentItem,
): Promise<IsoDate | undefined> {
  const taken = pastTimes.filter(({ isSkipped }) => !isSkipped).map(({ assignedDate }) => assignedDate);
  if (!taken.length) return undefined;
  const date = { $gt: endOfDay(new Date(taken.sort().at(-1)!)).toISOString() };
  const ofCondition = { 'details.conditionId': { $objectId: conditionId }, type: TAKEN, date };
  // Reads the patient's history, because `pastTimes` contains only the planned time of each dose.
  const events = await action
    .getWhere(ofCondition, { sort: { field: 'date', order: -1 } })
    // Without access to the history, the dose counts as taken on its planned day.
    .catch((error) => (isDenied(error) ? [] : Promise.reject(asOffline(error))));
  return events.find(({ details }) => getDecodedValue(details.treatmentItemName ?? '') === name)?.date;
}
