/** Corrects the text of an input with `tidy` while the user types. The cursor stays beside the same character. Returns
 *  the text that the input has now. Call this on "compositionend" as well: while a keyboard composes a word, the text
 *  isn't corrected. */
export function tidyEntry(event: Event, tidy: (text: string) => string): string {
  const input = event.target as HTMLInputElement;
  const text = tidy(input.value);
  if ((event as InputEvent).isComposing || text === input.value) return input.value;
  const caret = tidy(input.value.slice(0, input.selectionEnd ?? undefined)).length;
  input.value = text;
  input.setSelectionRange(caret, caret);
  return text;
}
