import { parseDate } from '../../localization';
import { serviceNow } from '../../shell/requests/service-clock';
import type { Services } from '../../shell/services';
import type { ThreadRecord } from '../model/thread-record';
import { appointmentCard } from './appointment-card';
import { currentAppointment, durationOf } from './appointment-times';

const TWO_DAYS = 172_800_000;
const [MINUTE, TEN_MINUTES] = [60_000, 600_000];

type Needs = Pick<Services, 'priceService' | 'reports' | 'user'>;

interface Settings {
  profileTimezone?: string;
  /** milliseconds after an appointment in which its patient may write */
  aptConsultationEndTime?: number;
}

/** Says which appointment is next, and whether the patient may only write with one. */
export function completeAppointments(thread: ThreadRecord, services: Needs): void {
  const { originalShare: share, otherParticipant: doctor } = thread;
  const settings = services.user.customData as Settings;
  try {
    const current = currentAppointment(share, settings.profileTimezone);
    thread.currentVideoApt = current ? appointmentCard(current, share, doctor, services) : null;
  } catch (error) {
    services.reports.trackError(`The appointments of ${share._id} can't be read: ${error}`);
    thread.currentVideoApt = null;
  }
  thread.hasCurrentVideoApt = Boolean(thread.currentVideoApt);
  if (!doctor.doctorPatientSetting?.denyAsk || hasPaidAppointment(thread, settings)) return;
  thread.appointmentRequired = true;
  thread.allowNewMessage = false;
}

const hasPaidAppointment = (thread: ThreadRecord, settings: Settings): boolean =>
  writingEnds(thread, settings).some((end) => serviceNow() < end);

/** Paid ones still count for some time. */
function writingEnds({ originalShare, otherParticipant }: ThreadRecord, settings: Settings): number[] {
  const { prepaymentDef } = otherParticipant;
  const window = prepaymentDef?.prepaymentSetting?.consultationDuration ?? settings.aptConsultationEndTime ?? TWO_DAYS;
  return (originalShare.ordavioAppointments ?? [])
    .filter(({ aptCanceled, videoPaid }) => videoPaid && !aptCanceled)
    .map(({ aptDate }) => (parseDate(aptDate)?.getTime() ?? Number.NaN) + window);
}

/** When the next appointment is over, and when the patient may no longer write. */
export function appointmentEnds(thread: ThreadRecord, { user }: Pick<Needs, 'user'>): number[] {
  const { currentVideoApt: current } = thread;
  const end = current ? [current.startsAt.getTime() + durationOf(current)] : [];
  return [...end, ...writingEnds(thread, user.customData as Settings)];
}

/** What a call says of the time that is left. */
export function checkVideoCallWarning({ currentVideoApt }: ThreadRecord): { alert: true } | { warning: true } | null {
  if (!currentVideoApt?.aptVideoDuration) return null;
  const left = currentVideoApt.startsAt.getTime() + durationOf(currentVideoApt) - serviceNow();
  if (left < MINUTE) return { alert: true };
  return left < TEN_MINUTES ? { warning: true } : null;
}
