import { plugins } from './plugins';

/** Keeps the screen on until the answered function is called. A browser lets it go dark when its tab is hidden, and has to
 *  be asked again afterwards; an old one can't. */
export function keepAwake(): () => void {
  const { insomnia } = plugins.plugins ?? {};
  if (insomnia) {
    insomnia.keepAwake();
    return () => insomnia.allowSleepAgain();
  }
  let isWanted = true;
  let lock: WakeLockSentinel | undefined;
  const ask = async () => {
    if (document.visibilityState !== 'visible') return;
    const asked = await navigator.wakeLock?.request('screen').catch(() => undefined);
    if (isWanted) lock = asked;
    else void asked?.release();
  };
  document.addEventListener('visibilitychange', ask);
  void ask();
  return () => {
    isWanted = false;
    document.removeEventListener('visibilitychange', ask);
    void lock?.release();
  };
}
