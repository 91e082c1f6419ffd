import { wait } from '../../../shell/helpers/wait';
import type { OpenMicrophone } from './microphone-capture';
import sampler from './sampler.worklet?worker&url';

export const canRecordInBrowser = (): boolean =>
  navigator.mediaDevices?.getUserMedia !== undefined && 'AudioWorkletNode' in globalThis;

/** Time-out in milliseconds for `context.resume()`, which waits for the audio output. Wireless headphones need some
 *  time. */
const PATIENCE = 4000;

export const openBrowserMicrophone: OpenMicrophone = async (hear, onLost) => {
  // Created before the first `await`, because some browsers allow sound only in direct response to a press.
  const context = new AudioContext();
  const isRunning = () => context.state === 'running';
  let tracks: MediaStreamTrack[] = [];
  const close = () => {
    context.onstatechange = null;
    for (const track of tracks) track.stop();
    void context.close();
  };
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
    tracks = stream.getTracks();
    // `onended` is called when another application or a call takes the microphone, or when it is unplugged. It isn't
    // called after `track.stop()`.
    for (const track of tracks) track.onended = onLost;
    await context.audioWorklet.addModule(sampler);
    const node = new AudioWorkletNode(context, 'sampler', { channelCount: 1, channelCountMode: 'explicit' });
    node.port.onmessage = ({ data }: MessageEvent<Float32Array>) => hear(data);
    // Browsers only process audio that is connected to the loudspeaker. The sampler's output is silent.
    context.createMediaStreamSource(stream).connect(node).connect(context.destination);
    // Without a loudspeaker, Firefox never starts the audio context, and the recording would be empty.
    await Promise.race([context.resume(), wait(PATIENCE)]);
    if (!isRunning()) throw new DOMException('There is nothing that plays sound', 'NotSupportedError');
    context.onstatechange = () => isRunning() || onLost();
    return { sampleRate: context.sampleRate, close };
  } catch (error) {
    close();
    throw error;
  }
};
