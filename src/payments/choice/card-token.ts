/** Payment provider's script, which asks the patient for the card's details. Only some clinics' editions load it. */
interface CardTokenizer {
  configure(options: { callback(response: { token: string }): void }): void;
}

const page = globalThis as { cardTokenizer?: CardTokenizer };

/** Sets the function that receives the token of a card. It replaces the one that was set before. */
export function onCardToken(take: (token: string) => void): void {
  page.cardTokenizer?.configure({ callback: ({ token }) => take(token) });
}

/** Returns whether the script of the payment provider "1merchant" is loaded. */
export const isCardTokenized = (): boolean => Boolean(page.cardTokenizer);
