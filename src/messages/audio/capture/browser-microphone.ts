import { wait } from '../../../shell/helpers/wait';
import type { OpenMicrophone } from './microphone-capture';
import sampler from './sampler.worklet?worker&url';

export const canRecordInBrowser = (): boolean =>
  navigator.mediaDevices?.getUserMedia !== undefined && 'AudioWorkletNode' in globalThis;

/** Wireless headphones take a moment to wake up. */
const PATIENCE = 4000;

export const openBrowserMicrophone: OpenMicrophone = async (hear, onLost) => {
  // Made within the press: later some browsers would keep it silent.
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
    // Another application or a call has taken it, or it was pulled out. `stop` doesn't raise this.
    for (const track of tracks) track.onended = onLost;
    await context.audioWorklet.addModule(sampler);
    const node = new AudioWorkletNode(context, 'sampler', { channelCount: 1, channelCountMode: 'explicit' });
    node.port.onmessage = ({ data }: MessageEvent<Float32Array>) => hear(data);
    // Browsers only run what leads to the loudspeaker. Nothing is heard.
    context.createMediaStreamSource(stream).connect(node).connect(context.destination);
    // Where there is no loudspeaker, Firefox never begins: the recording would be empty.
    await Promise.race([context.resume(), wait(PATIENCE)]);
    if (!isRunning()) throw new DOMException('There is nothing that plays sound', 'NotSupportedError');
    context.onstatechange = () => isRunning() || onLost();
    return { sampleRate: context.sampleRate, close };
  } catch (error) {
    close();
    throw error;
  }
};
