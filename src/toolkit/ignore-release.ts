/** Something opened under a finger that may still be down, as after a long press: lifting it must choose nothing. The
 *  next press counts again. */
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
      // The click follows at once, or never.
      setTimeout(() => waiting.abort(), 50);
    },
    options,
  );
}
