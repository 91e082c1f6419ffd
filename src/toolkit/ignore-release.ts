/** Ignores the click at the end of a long press. That click could choose an item of the menu that has just opened. */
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
