/*
 * Takes a choice made with the pointer at once, but holds one made by moving with keys until Enter
 * or blur, through a flag that keydown sets and change reads.
 */
import type { ShallowRef } from 'vue';

interface Choices<Id> {
  options: readonly { id: Id }[];
  chosen?: Id;
}

/** Returns listeners for a `<select>`. A choice with arrow keys counts when the user presses Enter or leaves. */
export function takeChoice<Id>(
  select: Readonly<ShallowRef<HTMLSelectElement | null>>,
  choices: () => Choices<Id>,
  take: (id: Id, select: HTMLSelectElement) => void,
) {
  let isMoving = false;
  const current = () => choices().options[select.value!.selectedIndex]?.id;

  function apply() {
    isMoving = false;
    const id = current();
    if (id !== undefined && id !== choices().chosen) take(id, select.value!);
  }

  return {
    keydown(event: KeyboardEvent) {
      const { chosen, options } = choices();
      if (event.key === 'Enter' && current() !== chosen) {
        event.preventDefault();
        apply();
      } else if (event.key === 'Escape') select.value!.selectedIndex = options.findIndex(({ id }) => id === chosen);
      // Space clears the flag too, so a change that follows it counts at once. Escape sets it, but
      // blur then takes nothing, because the selection is back at `chosen`.
      isMoving = !['Enter', ' '].includes(event.key);
    },
    pointerdown() {
      isMoving = false;
    },
    change: () => isMoving || apply(),
    blur: () => isMoving && apply(),
  };
}
