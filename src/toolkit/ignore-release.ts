/** Ignores the click of a finger that is already down. For menus that open under it, as after a long press: lifting the
 *  finger must choose nothing. The next press counts again. */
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
