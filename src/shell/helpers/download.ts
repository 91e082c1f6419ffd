/** Downloads the file at an address. Without `name`, the file keeps its own name. */
export function download(address: string, name = ''): void {
  const link = Object.assign(document.createElement('a'), { href: address, download: name, hidden: true });
  document.body.append(link);
  link.click();
  link.remove();
}

export function saveFile(file: Blob, name: string): void {
  const address = URL.createObjectURL(file);
  download(address, name);
  // Deletes the address only after a minute, because the browser may still be reading the file.
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
}
