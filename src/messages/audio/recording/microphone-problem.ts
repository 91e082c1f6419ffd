import { texts } from '../../../localization';

/** Returns a text that explains why nothing can be recorded and what the user can do. Returns undefined for unknown
 *  errors. */
export function microphoneProblem(error: unknown): string | undefined {
  switch ((error as Partial<DOMException> | undefined)?.name) {
    case 'NotAllowedError':
      return `${texts.audioRecordingDenied}. ${texts.allowMicrophone}`;
    case 'NotFoundError':
      return texts.noMicrophone;
    case 'NotReadableError':
    case 'AbortError': // Firefox uses this name if the microphone is busy
      return texts.busyMicrophone;
    case 'NotSupportedError': // some browsers can't record without a loudspeaker
      return texts.noLoudspeaker;
  }
}
