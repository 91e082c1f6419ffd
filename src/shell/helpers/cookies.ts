/** The site writes cookies for the page to read. What follows a second "=" is cut off: values come URL-encoded. */
export function readCookie(name: string): string {
  const cookie = document.cookie.split(';').find((text) => text.trim().startsWith(`${name}=`));
  return cookie?.split('=')[1]?.trim() ?? '';
}

/** It lasts until the browser is closed. */
export function writeCookie(name: string, value: string): void {
  // biome-ignore lint/suspicious/noDocumentCookie: the cookie store is missing in Safari and Firefox
  document.cookie = `${name}=${encodeURIComponent(value)}; path=/`;
}

export function deleteCookie(name: string): void {
  // biome-ignore lint/suspicious/noDocumentCookie: the cookie store is missing in Safari and Firefox
  document.cookie = `${name}=; expires=${new Date(Date.now() - 3_600_000).toUTCString()}; path=/`;
}

/** Reads a cookie for the only time. */
export function popCookie(name: string): string {
  const value = readCookie(name);
  if (value) deleteCookie(name);
  return value;
}
