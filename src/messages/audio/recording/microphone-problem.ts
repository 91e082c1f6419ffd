import { texts } from '../../../localization';

/** Why there is nothing to record, and what the user can do. Nothing when it isn't about the microphone. */
export function microphoneProblem(error: unknown): string | undefined {
  switch ((error as Partial<DOMException> | undefined)?.name) {
    case 'NotAllowedError':
      return `${texts.audioRecordingDenied}. ${texts.allowMicrophone}`;
    case 'NotFoundError':
      return texts.noMicrophone;
    case 'NotReadableError':
    case 'AbortError': // in Firefox
      return texts.busyMicrophone;
    case 'NotSupportedError':
      return texts.noLoudspeaker;
  }
}
