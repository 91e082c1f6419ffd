/** Ignores the click that the browser raises when a finger that is already down is lifted. A long press opens a menu
 *  under the finger, and lifting it must not choose an item there. The next press counts again. */
export function ignoreRelease(): void {
  const waiting = new AbortController();
  const options = { capture: true, signal: waiting.signal };
  addEventListener('pointerdown', () => waiting.abort(), options);
  addEventListener(
    'pointerup',
    () => {
      const swallow = (event: Event) => {
        event.preventDefault();
        event.stopPropagation();
      };
      addEventListener('click', swallow, options);
      // The click comes right after `pointerup` or not at all.
      setTimeout(() => waiting.abort(), 50);
    },
    options,
  );
}
