import type { PreparedMessage } from '../model/prepared-message';

export function editionTemplate(id: string): string | undefined {
  // The id comes with the message, so it can be empty or have any characters. A selector like "#" would throw an error.
  const named = `[id="${CSS.escape(id)}"]`;
  // Only `template` and `script` elements are searched. Any other element with this id could contain text that a user
  // has typed, and the result is compiled as a Vue template, so expressions in the text would be run.
  return document.querySelector(`template${named}, script${named}`)?.innerHTML;
}

export const templateIdOf = ({ messageTemplateId, originalMessage }: PreparedMessage): string | undefined =>
  messageTemplateId ?? originalMessage.customMessageData?.messageTemplateId;

/** Functions that are global on the page as `vemoraThread`. A clinic's scripts replace them to draw messages with their
 *  own cards. */
export const vemoraThread = {
  /** Returns the id of the clinic's template for this card, or undefined if there is none. */
  getCustomTemplate(card: PreparedMessage): string | undefined {
    const id = templateIdOf(card) ?? vemoraThread.getCallTemplate(card);
    return id && editionTemplate(id) !== undefined ? id : undefined;
  },

  /** Returns the id of the template for a message about a call. A clinic's edition can define this template. */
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
