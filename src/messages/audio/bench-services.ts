import { fakeServices } from '../../shell/fake-services';
import type { VoiceMessage } from '../model/thread-message';

/** Fake services for the voice messages on the workbench. They send nothing. */
export const audioServices = fakeServices({
  app: { router: { bind: () => () => {} } as never },
  dialogs: {
    showMessage: async (text) => alert(text),
    showConfirmWithOptions: async () => true,
  },
  navigation: { guardSlowPromise: async (work) => void (await work) },
  nativeShell: { isPresent: false },
  reports: { trackError: console.error },
  site: { isOnLine: () => true },
});

const recordings = new Map<string, string>();

/** Fake of `AudioFiles` that keeps the recordings until the page is closed. `isBroken` simulates a lost connection. */
export const audioFiles = {
  isBroken: false,
  async save(recording: Blob, audioDuration: number): Promise<VoiceMessage> {
    if (this.isBroken) throw new Error('No connection');
    const _id = String(recordings.size);
    recordings.set(_id, URL.createObjectURL(recording));
    return { _id, images: [{ _id, name: 'voice.mp3' }], audioDuration };
  },
  addressOf: ({ _id }: VoiceMessage) => recordings.get(_id) ?? _id,
};

const RATE = 8000;

/** Returns a voice message with a humming tone, for devices without a microphone. */
export async function hum(seconds: number): Promise<VoiceMessage> {
  const header = new DataView(new ArrayBuffer(44));
  const size = seconds * RATE;
  const write = (at: number, text: string) => {
    for (const [index, letter] of [...text].entries()) header.setUint8(at + index, letter.charCodeAt(0));
  };
  write(0, 'RIFF');
  header.setUint32(4, size + 36, true);
  write(8, 'WAVEfmt ');
  header.setUint32(16, 16, true);
  header.setUint16(20, 1, true);
  header.setUint16(22, 1, true);
  header.setUint32(24, RATE, true);
  header.setUint32(28, RATE, true);
  header.setUint16(32, 1, true);
  header.setUint16(34, 8, true);
  write(36, 'data');
  header.setUint32(40, size, true);
  const tone = Uint8Array.from({ length: size }, (_, index) => 128 + 20 * Math.sin((index * 2 * Math.PI * 220) / RATE));
  return audioFiles.save(new Blob([header, tone], { type: 'audio/wav' }), seconds);
}
