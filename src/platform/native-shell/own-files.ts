import { plugins } from './plugins';

/** Workers don't start from the application's own files on every phone: their text is read and started from memory. */
export async function readOwnFile(path: string): Promise<string> {
  const { cordova, resolveLocalFileSystemURL } = plugins;
  if (!cordova?.file || !resolveLocalFileSystemURL) throw new Error("The phone's application has no plugin for files");
  const address = `${cordova.file.applicationDirectory}www/${path}`;
  const entry = await new Promise<FileSystemFileEntry>((resolve, reject) =>
    resolveLocalFileSystemURL(address, resolve, reject),
  );
  const file = await new Promise<File>((resolve, reject) => entry.file(resolve, reject));
  // The plugin's files only look like the browser's: its own reader opens them.
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsText(file);
  });
}
