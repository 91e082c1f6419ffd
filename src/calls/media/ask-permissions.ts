import type { Permission } from '../../platform/native-shell';
import type { Services } from '../../shell/services';

/** Answers whether the phone lets the call have the microphone, and the camera if it has a picture. Only Android has to be
 *  asked: everywhere else the web view does it with the first use. */
export async function askCallPermissions(
  isAudioCall: boolean,
  { nativeShell, reports }: Pick<Services, 'nativeShell' | 'reports'>,
): Promise<boolean> {
  const { device, isPresent, permissions } = nativeShell;
  if (!isPresent || device.system !== 'android') return true;
  const needed: Permission[] = ['RECORD_AUDIO', 'MODIFY_AUDIO_SETTINGS'];
  if (!isAudioCall) needed.push('CAMERA');
  const isGiven = async (answers: Promise<boolean[]>) => {
    try {
      return (await answers).every(Boolean);
    } catch (error) {
      reports.trackError(error);
      return false;
    }
  };
  if (await isGiven(Promise.all(needed.map((permission) => permissions.has(permission))))) return true;
  return isGiven(Promise.all([permissions.request(needed)]));
}
