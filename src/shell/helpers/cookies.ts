/** Returns the value of a cookie that the site has written for the page. The value is returned as it is stored, that
 *  is, still URL-encoded. The caller has to decode it if it may contain special characters. */
export function readCookie(name: string): string {
  const cookie = document.cookie.split(';').find((text) => text.trim().startsWith(`${name}=`));
  // An encoded value contains no "=", so the text can be split there.
  return cookie?.split('=')[1]?.trim() ?? '';
}

/** Writes a cookie that lasts until the browser is closed. */
export function writeCookie(name: string, value: string): void {
  // biome-ignore lint/suspicious/noDocumentCookie: the cookie store is missing in Safari and Firefox
  document.cookie = `${name}=${encodeURIComponent(value)}; path=/`;
}

export function deleteCookie(name: string): void {
  // biome-ignore lint/suspicious/noDocumentCookie: the cookie store is missing in Safari and Firefox
  document.cookie = `${name}=; expires=${new Date(Date.now() - 3_600_000).toUTCString()}; path=/`;
}

/** Reads a cookie and deletes it. */
export function popCookie(name: string): string {
  const value = readCookie(name);
  if (value) deleteCookie(name);
  return value;
}
