import { plugins } from './plugins';

const ID = 'dialTone';
const BROWSER_PAUSE = 2000;
const SHELL_PAUSE = 4000;

/** Repeats a sound until the returned function is called. */
export function repeatSound(file: string): () => void {
  // On a phone, the plugin `NativeAudio` plays the sound, because the web view would play it as music and not as part
  // of a call. Browsers don't have this plugin.
  const { NativeAudio } = plugins.plugins ?? {};
  let timer: ReturnType<typeof setInterval> | undefined;
  if (!NativeAudio) {
    const sound = new Audio(file);
    // Browsers refuse to play sounds until the user has pressed something on the page. This error is ignored, because
    // the sound is tried again at the next repetition.
    timer = setInterval(() => sound.play().catch(() => {}), BROWSER_PAUSE);
    return () => {
      clearInterval(timer);
      sound.pause();
    };
  }
  let isWanted = true;
  const play = () => NativeAudio.play(ID);
  const begin = () => {
    if (!isWanted) return NativeAudio.unload(ID);
    play();
    timer = setInterval(play, SHELL_PAUSE);
  };
  NativeAudio.preloadSimple(ID, file, begin, (error) => console.error('No dial tone:', error));
  return () => {
    if (timer) {
      clearInterval(timer);
      NativeAudio.stop(ID);
      NativeAudio.unload(ID);
    }
    isWanted = false;
    timer = undefined;
  };
}
