import { texts } from '../../../localization';

/** Returns a text that explains the problem with the microphone and what the user can do. Returns undefined for other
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
    case 'NotSupportedError':
      return texts.noLoudspeaker;
  }
}
