/** Corrects an input during typing. Call this on "compositionend" too: composed words are corrected only then. */
export function tidyEntry(event: Event, tidy: (text: string) => string): string {
  const input = event.target as HTMLInputElement;
  const text = tidy(input.value);
  if ((event as InputEvent).isComposing || text === input.value) return input.value;
  const caret = tidy(input.value.slice(0, input.selectionEnd ?? undefined)).length;
  input.value = text;
  input.setSelectionRange(caret, caret);
  return text;
}
