import type { Step } from '../../toolkit';

/** Returns a function that runs `parts` in order. After an error, the next call begins with the part that failed. */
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
