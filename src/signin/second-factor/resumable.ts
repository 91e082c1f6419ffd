import type { Step } from '../../toolkit';

/** Does one thing after the other and answers what follows. What succeeded stays done: after a failure the next call
 *  begins with what failed, so that nobody has to prove again what was proved. */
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
