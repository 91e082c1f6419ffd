import { plugins } from './plugins';

const ID = 'dialTone';
const BROWSER_PAUSE = 2000;
const SHELL_PAUSE = 4000;

/** The web view of a phone would play it as music, beside the call. */
export function repeatSound(file: string): () => void {
  const { NativeAudio } = plugins.plugins ?? {};
  let timer: ReturnType<typeof setInterval> | undefined;
  if (!NativeAudio) {
    const sound = new Audio(file);
    // Browsers stay silent until the page was pressed.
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
