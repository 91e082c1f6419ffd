import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { askCallPermissions } from './ask-permissions';

interface Wish {
  isAudioCall: boolean;
}

/** Opens the user's microphone, and for a video call also the camera. The caller has to stop the tracks. */
export async function openOwnMedia(
  { isAudioCall }: Wish,
  services: Pick<Services, 'nativeShell' | 'reports'>,
): Promise<MediaStream> {
  if (!(await askCallPermissions(isAudioCall, services))) throw new DOMException('', 'NotAllowedError');
  return navigator.mediaDevices.getUserMedia({ audio: true, video: !isAudioCall });
}

/** Returns a text that says what the user can do when a call can't begin. */
export function mediaProblemText(error: unknown, isAudioCall: boolean): string {
  const { name } = (error ?? {}) as { name?: string };
  if (name === 'NotFoundError') return isAudioCall ? texts.callMicrophoneMissing : texts.callDevicesMissing;
  // For a device that is in use elsewhere, Firefox reports an `AbortError`.
  if (name === 'NotReadableError' || name === 'AbortError')
    return isAudioCall ? texts.callMicrophoneBusy : texts.callDevicesBusy;
  // Browsers report missing permissions under these two names. Any other error comes from the connection to the call.
  if (name !== 'NotAllowedError' && name !== 'SecurityError') return texts.problemJoiningVideoCall;
  return isAudioCall ? texts.manualPermissionsAudioCall : texts.manualPermissionsVideoCall;
}

export function stopMedia(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) {
    track.stop();
    stream!.removeTrack(track);
  }
}
