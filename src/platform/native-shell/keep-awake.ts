import { plugins } from './plugins';

/** Keeps the screen on until the returned function is called. A browser stops doing so when the tab is hidden, so it is
 *  asked again once the tab is visible. Old browsers can't keep the screen on. */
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
