import type { Step } from '../../toolkit';

/** Returns a function that calls the functions in `parts` one after another, and then resolves with `next`. If one of
 *  them fails, the next call begins with that one. So the user doesn't have to enter the same code twice. */
export function resumable<Input>(parts: ((input: Input) => unknown)[], next: Step): (input: Input) => Promise<Step> {
  const left = [...parts];
  return async (input) => {
    while (left[0]) {
      await left[0](input);
      left.shift();
    }
    return next;
  };
}
