/*
 * Computes the doctor's away state for an opened conversation and puts questions between the
 * patient's press on send and the sending itself. When a thread record arrives, its away settings
 * become fields on the shared conversation view model. On a send, the same settings are read again
 * from the current record, and a date that still lies ahead leads to a dialog whose callbacks do
 * the sending.
 */
import type { AwayMode } from '../../../doctors';
import { format, texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { SendEvent, ThreadPart } from '../../model/thread-part';
import type { ThreadRecord } from '../../model/thread-record';
import { getAvailableDate } from '../../rules/away-date';
import { type AwayState, awayStateOf, awayTimeText } from '../../rules/away-state';

declare module '../../conversation/patient-thread-view-model' {
  interface ThreadParts extends AwayState {
    awayModeService: AwayModeService;
  }
}

/** Returns the doctor's out-of-office settings, or undefined if another doctor can answer in the conversation. */
const awayModeOf = ({ isPrivateChat, isVemoraRequest, otherParticipant }: ThreadRecord): AwayMode | undefined =>
  isPrivateChat && !isVemoraRequest ? otherParticipant.awayMode : undefined;

/** Shows that the doctor is away, and asks for a confirmation before a message is sent. */
export class AwayModeService implements ThreadPart {
  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Pick<Services, 'dialogs'>,
  ) {}

  onThread(thread: ThreadRecord): void {
    this.prepareDoctorAway(awayModeOf(thread));
  }

  /**
   * True means that sending is now up to this service, so the caller must not send as well. That
   * includes the case without an away date, where `sendWithConfirmation` calls `send` at once. The
   * record must be loaded before this is called.
   */
  holdSend(event: SendEvent, send: (event: SendEvent) => void): boolean {
    const awayMode = awayModeOf(this.thread.thread!);
    if (!awayMode) return false;
    this.sendWithConfirmation(
      awayMode,
      () => send(event),
      () => send({ ...event, isUrgent: true }),
    );
    return true;
  }

  /**
   * Also runs with undefined, so `awayStateOf` sets the fields for group conversations and cases
   * too.
   */
  prepareDoctorAway(awayMode?: AwayMode): void {
    Object.assign(this.thread, awayStateOf(awayMode, this.thread.getOtherName()));
  }

  getAvailableDate(awayMode?: AwayMode): Date | null {
    return getAvailableDate(awayMode) ?? null;
  }

  sendWithConfirmation(awayMode: AwayMode, send: () => void, sendUrgent: () => void): void {
    const date = getAvailableDate(awayMode);
    if (!date) {
      send();
      return;
    }
    const time = awayTimeText(date);
    const { dialogs } = this.services;
    if (awayMode.receiveUrgentMessages) {
      const question = {
        title: texts.doctorSendMessageTitle,
        message: format(texts.doctorAwayMessageOnSend, time),
        confirmButtons: texts.doctorSendMessageButtons,
        modalClass: 'confirm-send-urgent',
        isChoice: true,
      };
      // The first callback sends normally, the second sends the same event with `isUrgent` set.
      void dialogs.showConfirmWithOptions(question, send, sendUrgent);
    } else void dialogs.showConfirm(format(texts.doctorAwayMessageOnSendNoUrgent, time), send);
  }
}
