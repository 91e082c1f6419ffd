/** Error boundary around a function from somebody else's script, such as a clinic's, that runs while the application
 *  draws or opens something. If it throws, the error is reported, and the result of `instead` is returned. */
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
