import { plugins } from './plugins';

export interface ShellMicrophone {
  /** Asks for permission to use the microphone, unless it was given already. Resolves with false if the user
   *  refuses. */
  askPermission(): Promise<boolean>;
  /** Records 44100 samples per second, each from -1 to 1. Returns a function that stops the recording. */
  listen(bufferSize: number, onSamples: (samples: ArrayLike<number>) => void, onError: () => void): () => void;
}

/** Adapter of the plugin for the microphone, which raises its events on `window`. */
export const shellMicrophone: ShellMicrophone = {
  async askPermission() {
    const plugin = installed();
    const isAllowed = await new Promise<boolean>((resolve) => plugin.checkMicrophonePermission(resolve));
    return isAllowed || new Promise((resolve) => plugin.getMicrophonePermission(resolve));
  },

  listen(bufferSize, onSamples, onError) {
    const plugin = installed();
    const hear = (event: Event) => onSamples((event as Event & { data: ArrayLike<number> }).data);
    addEventListener('audioinput', hear);
    addEventListener('audioinputerror', onError);
    plugin.start({ bufferSize });
    return () => {
      removeEventListener('audioinput', hear);
      removeEventListener('audioinputerror', onError);
      plugin.stop();
    };
  },
};

function installed() {
  if (!plugins.audioinput) throw new Error("The phone's application has no plugin for the microphone");
  return plugins.audioinput;
}
