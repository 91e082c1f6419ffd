import type { PreparedMessage } from '../model/prepared-message';

/** Card of an edition, which brings its markup in a template element of the page. Any other element with that id could
 *  hold what somebody has typed. */
export function editionTemplate(id: string): string | undefined {
  // Who writes may name anything, also nothing: "#" alone would be an error.
  const named = `[id="${CSS.escape(id)}"]`;
  return document.querySelector(`template${named}, script${named}`)?.innerHTML;
}

export const templateIdOf = ({ messageTemplateId, originalMessage }: PreparedMessage): string | undefined =>
  messageTemplateId ?? originalMessage.customMessageData?.messageTemplateId;

/** Global name of the page. Scripts of editions replace these functions to give messages a card of their own. */
export const vemoraThread = {
  /** The id of the edition's template that draws the card, if it has one. */
  getCustomTemplate(card: PreparedMessage): string | undefined {
    const id = templateIdOf(card) ?? vemoraThread.getCallTemplate(card);
    return id && editionTemplate(id) !== undefined ? id : undefined;
  },

  /** By which name an edition draws a call. */
  getCallTemplate({ allowJoinCall, callJoined, originalMessage: message }: PreparedMessage): string | undefined {
    const { callRequestEnd, callRequestStart, groupCallRequestStart, hasRecording, isAudioCall } = message;
    if (callRequestStart || groupCallRequestStart) {
      if (allowJoinCall) return isAudioCall ? 'joinAudioCallMixin' : 'joinVideoCallMixin';
      if (hasRecording && callJoined) return 'callRequestStartMessageRecorded';
      return isAudioCall ? 'audioCallRequestStartMessage' : 'callRequestStartMessage';
    }
    if (callRequestEnd) return isAudioCall ? 'audioCallRequestEndMessage' : 'callRequestEndMessage';
  },
};
