/** The script of the provider "1merchant". An edition that uses it loads it on its home page. It takes over the button
 *  "payButton" and collects the card itself. */
interface CardTokenizer {
  configure(options: { callback(response: { token: string }): void }): void;
}

const page = globalThis as { cardTokenizer?: CardTokenizer };

/** The callback of the last caller counts. */
export function onCardToken(take: (token: string) => void): void {
  page.cardTokenizer?.configure({ callback: ({ token }) => take(token) });
}

/** Whether the button of "1merchant" is the script's. */
export const isCardTokenized = (): boolean => Boolean(page.cardTokenizer);
