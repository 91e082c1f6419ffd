import type { Step } from '../../toolkit';

/** Returns a function that runs the parts in their order and resolves with `next`. After a failure, the next call
 *  begins with the part that failed, so that the user doesn't enter the same code twice. */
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
