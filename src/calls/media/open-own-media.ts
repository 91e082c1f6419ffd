import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { askCallPermissions } from './ask-permissions';

interface Wish {
  isAudioCall: boolean;
}

/** The user's microphone, and the camera if the call has a picture. Whoever takes it ends its tracks. */
export async function openOwnMedia(
  { isAudioCall }: Wish,
  services: Pick<Services, 'nativeShell' | 'reports'>,
): Promise<MediaStream> {
  if (!(await askCallPermissions(isAudioCall, services))) throw new DOMException('', 'NotAllowedError');
  return navigator.mediaDevices.getUserMedia({ audio: true, video: !isAudioCall });
}

/** What the user can do when the devices can't be had. */
export function mediaProblemText(error: unknown, isAudioCall: boolean): string {
  const { name } = (error ?? {}) as { name?: string };
  if (name === 'NotFoundError') return isAudioCall ? texts.callMicrophoneMissing : texts.callDevicesMissing;
  // Firefox calls it the other way.
  if (name === 'NotReadableError' || name === 'AbortError')
    return isAudioCall ? texts.callMicrophoneBusy : texts.callDevicesBusy;
  return isAudioCall ? texts.manualPermissionsAudioCall : texts.manualPermissionsVideoCall;
}

export function stopMedia(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) {
    track.stop();
    stream!.removeTrack(track);
  }
}
