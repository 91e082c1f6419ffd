/** For the page: a test presses faster than people, of whom the second half of a double press isn't meant. Another key between
 *  two makes each count; one that is held down still doesn't, nor does a double click. */
export function countEachPress(): void {
  const pressAnotherKey = () => void dispatchEvent(new KeyboardEvent('keydown', { key: 'Unidentified' }));
  addEventListener('keyup', pressAnotherKey, true);
  // The mouse goes to what it presses next.
  addEventListener('pointermove', ({ pointerType }) => pointerType === 'mouse' && pressAnotherKey(), true);
}
