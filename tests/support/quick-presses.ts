/** Runs in the page. Makes each press of a test count. A test presses faster than people, and the application ignores
 *  the second half of a double press, unless another key was pressed in between. A key that is held down and a double
 *  click are still recognised. */
export function countEachPress(): void {
  const pressAnotherKey = () => void dispatchEvent(new KeyboardEvent('keydown', { key: 'Unidentified' }));
  addEventListener('keyup', pressAnotherKey, true);
  // The mouse moves to the next control before it presses.
  addEventListener('pointermove', ({ pointerType }) => pointerType === 'mouse' && pressAnotherKey(), true);
}
