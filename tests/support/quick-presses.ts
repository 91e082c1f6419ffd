/** For the page: a test presses faster than people, of whom the second half of a double press isn't meant. Another key between
 *  two makes each count; one that is held down still doesn't. */
export function countEachKey(): void {
  addEventListener('keyup', () => dispatchEvent(new KeyboardEvent('keydown', { key: 'Unidentified' })), true);
}
