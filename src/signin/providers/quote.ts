/** Returns an answer of third-party code as text for a report, without tokens and secrets. */
export const quote = (answer: unknown): string =>
  answer instanceof Error
    ? String(answer)
    : JSON.stringify(answer, (name, value) => (/token|^sig|secret|^code$/i.test(name) ? '***' : value));
