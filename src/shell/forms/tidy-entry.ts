/** Corrects an input with `tidy` while the user types. The cursor keeps its place in the text. Returns the present
 *  text. Also call this on "compositionend", because the text stays unchanged while a keyboard composes a word. */
export function tidyEntry(event: Event, tidy: (text: string) => string): string {
  const input = event.target as HTMLInputElement;
  const text = tidy(input.value);
  if ((event as InputEvent).isComposing || text === input.value) return input.value;
  const caret = tidy(input.value.slice(0, input.selectionEnd ?? undefined)).length;
  input.value = text;
  input.setSelectionRange(caret, caret);
  return text;
}
