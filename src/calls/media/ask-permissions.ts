/*
 * Makes sure that the Android application may use the microphone, and for a video call the camera,
 * and resolves with whether it may.
 */
import type { Permission } from '../../platform/native-shell';
import type { Services } from '../../shell/services';

export async function askCallPermissions(
  isAudioCall: boolean,
  { nativeShell, reports }: Pick<Services, 'nativeShell' | 'reports'>,
): Promise<boolean> {
  const { device, isPresent, permissions } = nativeShell;
  // Outside the Android application, the browser itself asks the user for permission.
  if (!isPresent || device.system !== 'android') return true;
  const needed: Permission[] = ['RECORD_AUDIO', 'MODIFY_AUDIO_SETTINGS'];
  if (!isAudioCall) needed.push('CAMERA');
  // A failed query counts as a refusal, so an error while checking still leads to the request
  // below.
  const isGiven = async (answers: Promise<boolean[]>) => {
    try {
      return (await answers).every(Boolean);
    } catch (error) {
      reports.trackError(error);
      return false;
    }
  };
  if (await isGiven(Promise.all(needed.map((permission) => permissions.has(permission))))) return true;
  // Wrapped in a list because `isGiven` expects several answers.
  return isGiven(Promise.all([permissions.request(needed)]));
}
