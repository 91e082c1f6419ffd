import { texts } from '../../localization';
import { RequestError } from '../../shell/requests/request-error';
import type { RestServices } from '../../shell/requests/rest-service';
import type { TreatmentItem } from '../model/treatment';

/** What is taken, as the service has it now: another device may have changed it. */
export async function readItem(
  { treatment }: Pick<RestServices, 'treatment'>,
  { conditionId, itemId }: { conditionId: string; itemId: string },
): Promise<TreatmentItem> {
  const [found] = await treatment.getWhere({ conditionId: { $objectId: conditionId } });
  const item = found?.items.find(({ _id }) => _id === itemId);
  if (!item) throw new RequestError(texts.serverErrorMessage, 404);
  return item;
}
