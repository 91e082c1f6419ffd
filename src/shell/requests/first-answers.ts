interface FirstAnswer {
  response: Promise<Response>;
  giveUp: () => void;
}

/** Requests that the page has sent before its scripts were loaded (`pages/first-questions.html`), by address and
 *  headers. */
type FirstAnswers = Record<string, FirstAnswer | undefined>;

const page = globalThis as { firstAnswers?: FirstAnswers };

/** Sends a request, unless the page has already sent the same one while the application was still loading. In that
 *  case, resolves with the response to the earlier request. If the earlier request has failed, sends it again. */
export async function fetchFirst(address: string, request: RequestInit): Promise<Response> {
  const key = address + JSON.stringify(request.headers);
  const first = page.firstAnswers?.[key];
  if (!first) return fetch(address, request);
  delete page.firstAnswers![key];
  request.signal?.addEventListener('abort', first.giveUp);
  return first.response.catch(() => fetch(address, request));
}

/** Drops prefetched responses that nobody has used. After the start they would be out of date. */
export function forgetFirstAnswers(): void {
  delete page.firstAnswers;
}
