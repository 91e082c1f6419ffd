const USUAL = /&(#\d{1,5}|[a-z]{2,6});/i;
const ANY = /&(#\d+|#x[\da-f]+|[a-z\d]+);/gi;

/** Decodes character references such as "&amp;", with which the server stores names and descriptions. Tags in the text
 *  stay as they are. */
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

/** Returns whether the text contains a character that isn't ASCII. */
export const hasUnicode = (text: string): boolean => [...text].some((character) => character.charCodeAt(0) > 127);
