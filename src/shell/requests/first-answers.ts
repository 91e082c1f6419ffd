interface FirstAnswer {
  response: Promise<Response>;
  giveUp: () => void;
}

/** What the page itself has asked (`pages/first-questions.html`), by address and headers. */
type FirstAnswers = Record<string, FirstAnswer | undefined>;

const page = globalThis as { firstAnswers?: FirstAnswers };

/** The answer to just this request, if the page has asked it before its scripts were there. */
export async function fetchFirst(address: string, request: RequestInit): Promise<Response> {
  const key = address + JSON.stringify(request.headers);
  const first = page.firstAnswers?.[key];
  if (!first) return fetch(address, request);
  delete page.firstAnswers![key];
  request.signal?.addEventListener('abort', first.giveUp);
  return first.response.catch(() => fetch(address, request));
}

/** Whoever asks after the start wants to know how it is now. */
export function forgetFirstAnswers(): void {
  delete page.firstAnswers;
}
