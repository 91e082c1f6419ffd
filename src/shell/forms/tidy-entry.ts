/** Shows an entry as `tidy` writes it, while it is typed. The cursor stays behind what it stood behind. Answers what the entry
 *  says now. Listen to the end of a composed word as well: until then the keyboard needs its letters. */
export function tidyEntry(event: Event, tidy: (text: string) => string): string {
  const input = event.target as HTMLInputElement;
  const text = tidy(input.value);
  if ((event as InputEvent).isComposing || text === input.value) return input.value;
  const caret = tidy(input.value.slice(0, input.selectionEnd ?? undefined)).length;
  input.value = text;
  input.setSelectionRange(caret, caret);
  return text;
}
