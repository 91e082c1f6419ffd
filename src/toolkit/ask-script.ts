/** Calls a function that somebody else's script has brought, such as a clinic's, while the application draws or opens
 *  something. Its fault is reported as those of events of the page are, and costs its own part only: `instead` answers. */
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

/** The same where an answer is needed: a function that forgets its "return" has a fault, too. */
export function askForAnswer<Answer>(ask: () => Answer, instead: () => NoInfer<Answer>): Answer {
  return askScript<Answer>(() => {
    const answer = ask();
    if (answer === undefined) throw new TypeError(`This function answers nothing: ${ask}`);
    return answer;
  }, instead);
}
