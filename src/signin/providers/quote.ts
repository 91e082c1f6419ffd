/** The answer of somebody else's plugin or script for a report, without what would open an account. */
export const quote = (answer: unknown): string =>
  answer instanceof Error
    ? String(answer)
    : JSON.stringify(answer, (name, value) => (/token|^sig|secret|^code$/i.test(name) ? '***' : value));
