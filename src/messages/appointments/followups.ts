import { parseDate } from '../../localization';
import type { Appointment } from '../model/appointment';
import { latestRecord } from './appointment-times';

/** Returns the ids of a main appointment's follow-ups. Some booking sites store them in the field `group`, others in
 *  `block_ids`. */
const listOf = ({ od_appointment }: Appointment): string[] =>
  ([od_appointment?.group, od_appointment?.block_ids].find((ids) => ids?.length) ?? []).map(String);
const mainIdOf = ({ od_appointment }: Appointment): string =>
  String(od_appointment?.in_group || od_appointment?.in_block || '');

const isLater = (one: Appointment, other: Appointment): boolean => {
  const [later, earlier] = [one, other].map(({ od_appointment }) => parseDate(od_appointment?.datetimeUTC));
  return Boolean(later && earlier && later > earlier);
};

export function mainAppointmentOf(appointment: Appointment, all: Appointment[]): Appointment | undefined {
  if (listOf(appointment).length) return appointment;
  const id = mainIdOf(appointment);
  return id ? latestRecord({ od_id: id }, all) : undefined;
}

/** Returns the follow-ups that come after this appointment, the earliest first. Cancelled ones are left out. */
export function laterFollowups(appointment: Appointment, all: Appointment[]): Appointment[] {
  const main = mainAppointmentOf(appointment, all);
  const ids = main ? listOf(main) : [];
  return all
    .filter((other) => ids.includes(String(other.od_id)) && latestRecord(other, all) === other)
    .filter((other) => !other.aptCanceled && isLater(other, appointment))
    .sort((a, b) => Number(isLater(a, b)) - Number(isLater(b, a)));
}
