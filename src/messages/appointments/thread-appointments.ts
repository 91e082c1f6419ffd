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
  /** Milliseconds after the start of a paid appointment during which the patient can write to the doctor. */
  aptConsultationEndTime?: number;
}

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
  // `denyAsk` means that only patients with a paid appointment can write to the doctor.
  if (!doctor.doctorPatientSetting?.denyAsk || hasPaidAppointment(thread, settings)) return;
  thread.appointmentRequired = true;
  thread.allowNewMessage = false;
}

const hasPaidAppointment = (thread: ThreadRecord, settings: Settings): boolean =>
  writingEnds(thread, settings).some((end) => serviceNow() < end);

/** Returns for each paid appointment the time until which the patient can write to the doctor. */
function writingEnds({ originalShare, otherParticipant }: ThreadRecord, settings: Settings): number[] {
  const { prepaymentDef } = otherParticipant;
  const window = prepaymentDef?.prepaymentSetting?.consultationDuration ?? settings.aptConsultationEndTime ?? TWO_DAYS;
  return (originalShare.ordavioAppointments ?? [])
    .filter(({ aptCanceled, videoPaid }) => videoPaid && !aptCanceled)
    .map(({ aptDate }) => (parseDate(aptDate)?.getTime() ?? Number.NaN) + window);
}

/** Returns the times at which the conversation's record must be updated. */
export function appointmentEnds(thread: ThreadRecord, { user }: Pick<Needs, 'user'>): number[] {
  const { currentVideoApt: current } = thread;
  const end = current ? [current.startsAt.getTime() + durationOf(current)] : [];
  return [...end, ...writingEnds(thread, user.customData as Settings)];
}

/** Returns the notice that a video call shows near the end of an appointment: a warning in the last ten minutes, and an
 *  alert in the last minute. */
export function checkVideoCallWarning({ currentVideoApt }: ThreadRecord): { alert: true } | { warning: true } | null {
  if (!currentVideoApt?.aptVideoDuration) return null;
  const left = currentVideoApt.startsAt.getTime() + durationOf(currentVideoApt) - serviceNow();
  if (left < MINUTE) return { alert: true };
  return left < TEN_MINUTES ? { warning: true } : null;
}
