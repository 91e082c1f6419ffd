import type { ShellMicrophone } from '../../../platform/native-shell';
import type { OpenMicrophone } from './microphone-capture';
import { BUFFER_SIZE } from './samples';

/** Opens the phone's microphone through a native plugin, which doesn't tell the sample rate. */
export const openShellMicrophone =
  (microphone: ShellMicrophone): OpenMicrophone =>
  async (hear, onLost) => {
    if (!(await microphone.askPermission())) throw new DOMException('The phone refuses', 'NotAllowedError');
    return { close: microphone.listen(BUFFER_SIZE, hear, onLost) };
  };
