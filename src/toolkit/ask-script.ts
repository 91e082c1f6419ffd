/** Error boundary around a function from somebody else's script, such as a clinic's, that runs while the application
 *  draws or opens something. An error is reported and costs that part only: `instead` then gives the result. */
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
