const USUAL = /&(#\d{1,5}|[a-z]{2,6});/i;
const ANY = /&(#\d+|#x[\da-f]+|[a-z\d]+);/gi;

/** Decodes the references that the server stored names and descriptions with. Markup in the text stays text. */
export function getDecodedValue(text: string): string {
  if (!USUAL.test(text)) return text;
  const decoder = document.createElement('textarea');
  return text.replace(ANY, (reference) => {
    decoder.innerHTML = reference;
    return decoder.value;
  });
}

export const getEncodedValue = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

/** Whether the text holds more than plain English letters and signs. */
export const hasUnicode = (text: string): boolean => [...text].some((character) => character.charCodeAt(0) > 127);
