/** Saves what lies at the address, under its own name unless it gets one. */
export function download(address: string, name = ''): void {
  const link = Object.assign(document.createElement('a'), { href: address, download: name, hidden: true });
  document.body.append(link);
  link.click();
  link.remove();
}

export function saveFile(file: Blob, name: string): void {
  const address = URL.createObjectURL(file);
  download(address, name);
  // The browser still reads it.
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
}
