import { lateTexts } from '../../src/localization/late-texts';
import { noteArrival } from '../../src/shell/helpers/later';
import { MissingFileError, missingFile } from '../../src/shell/helpers/missing-file';

/** Files that were fetched or are being fetched, by address. */
const files = new Map<string, Promise<unknown>>();

async function fetchFile(address: string): Promise<Response> {
  const askedAt = performance.now();
  const reply = await fetch(address, { credentials: 'same-origin' }).catch((error) => {
    throw new MissingFileError(`${address}: ${error}`);
  });
  // Some servers send an HTML page if a file is missing, so an HTML reply counts as a failure.
  if (!reply.ok || reply.headers.get('Content-Type')?.includes('html')) {
    const isExplained = await missingFile.explain?.(askedAt);
    throw new MissingFileError(`${address}: ${reply.status}`, isExplained);
  }
  return reply;
}

/** Fetches a script only to put it into the browser's cache. */
const fetchScript = async (address: string) => void (await (await fetchFile(address)).arrayBuffer());

const fetchTexts = async (address: string) => lateTexts.install?.(await (await fetchFile(address)).json());

function addStyles(address: string): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const link = document.createElement('link');
    link.rel = 'stylesheet';
    link.crossOrigin = '';
    link.href = address;
    link.onload = resolve;
    link.onerror = () => {
      link.remove();
      // The `error` event doesn't say why the style sheet is missing. So the file is fetched again, because the
      // response says why.
      fetchFile(address).then(() => reject(new MissingFileError(`${address} didn't arrive.`)), reject);
    };
    document.head.append(link);
  });
}

function get(address: string): Promise<unknown> {
  const known = files.get(address);
  if (known) return known;
  const fetchIt = { css: addStyles, json: fetchTexts }[address.split('.').at(-1)!] ?? fetchScript;
  const arrival = fetchIt(address);
  files.set(address, arrival);
  noteArrival(arrival);
  arrival.catch(() => files.delete(address));
  return arrival;
}

/** Resolved promise for files that the page's own HTML loads. These files have always arrived before this code runs. */
const here = Promise.resolve();

function noteFilesOfPage(): void {
  for (const link of document.querySelectorAll<HTMLLinkElement>('link[href]')) files.set(link.href, here);
  for (const script of document.scripts) files.set(script.src, here);
}

/** Fetches the files before each `import()`, because an import that fails offline stays broken until a reload. */
export async function __vitePreload<Module>(
  load: () => Promise<Module>,
  needed: string[] = [],
  importer: string = document.baseURI,
): Promise<Module> {
  if (files.size === 0) noteFilesOfPage();
  const addresses = needed.map((file) => new URL(file, importer).href);
  // Any module that is loaded later may need texts that the page doesn't have yet. So the file with all texts is
  // fetched together with the first such module.
  if (lateTexts.address && addresses.some((address) => files.get(address) !== here)) addresses.push(lateTexts.address);
  await Promise.all(addresses.map(get));
  return load();
}

/** Lazy loading of a module that the build has put into the file of another module. That file provides a function that
 *  returns the module. */
export const __vitePreloadThunk = async <Module>(
  load: () => Promise<(() => Module) | undefined>,
  needed?: string[],
  importer?: string,
): Promise<Module | undefined> => (await __vitePreload(load, needed, importer))?.();
