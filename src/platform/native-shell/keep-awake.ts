import { plugins } from './plugins';

/** Keeps the screen on until the returned function is called. */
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
  // Browsers release the wake lock when the tab is hidden.
  document.addEventListener('visibilitychange', ask);
  void ask();
  return () => {
    isWanted = false;
    document.removeEventListener('visibilitychange', ask);
    void lock?.release();
  };
}
