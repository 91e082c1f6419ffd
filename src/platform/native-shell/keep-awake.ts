import { plugins } from './plugins';

/** Keeps the screen on until the returned function is called. When the tab is hidden, a browser lets the screen turn
 *  off again, so the wake lock is requested again once the tab is visible. Old browsers have no wake lock. */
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
