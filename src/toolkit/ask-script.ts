/** Error boundary for a function that may come from a clinic's script. */
export function askScript<Answer>(ask: () => Answer): Answer | undefined;
export function askScript<Answer>(ask: () => Answer, instead: () => NoInfer<Answer>): Answer;
export function askScript<Answer>(ask: () => Answer, instead?: () => Answer): Answer | undefined {
  try {
    return ask();
  } catch (error) {
    reportError(error);
    return instead?.();
  }
}
