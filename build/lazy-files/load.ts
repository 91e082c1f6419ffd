import { lateTexts } from '../../src/localization/late-texts';
import { noteArrival } from '../../src/shell/helpers/later';
import { MissingFileError, missingFile } from '../../src/shell/helpers/missing-file';

/** Files that are there, or on their way. */
const files = new Map<string, Promise<unknown>>();

async function fetchFile(address: string): Promise<Response> {
  const askedAt = performance.now();
  const reply = await fetch(address, { credentials: 'same-origin' }).catch((error) => {
    throw new MissingFileError(`${address}: ${error}`);
  });
  // Some servers have a page for every address.
  if (!reply.ok || reply.headers.get('Content-Type')?.includes('html')) {
    const isExplained = await missingFile.explain?.(askedAt);
    throw new MissingFileError(`${address}: ${reply.status}`, isExplained);
  }
  return reply;
}

/** From here the browser's cache has it. */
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
      // Only an answer of its own says why.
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

/** What the page itself names is there: this code runs. */
const here = Promise.resolve();

function noteFilesOfPage(): void {
  for (const link of document.querySelectorAll<HTMLLinkElement>('link[href]')) files.set(link.href, here);
  for (const script of document.scripts) files.set(script.src, here);
}

/** Stands around every `import()` of the built pages, and runs it once all its files are there. A browser keeps a module
 *  that didn't arrive, and with it all that need it, as failed until the page is loaded again, under the same address. A
 *  file that was only fetched can be fetched again. */
export async function __vitePreload<Module>(
  load: () => Promise<Module>,
  needed: string[] = [],
  importer: string = document.baseURI,
): Promise<Module> {
  if (files.size === 0) noteFilesOfPage();
  const addresses = needed.map((file) => new URL(file, importer).href);
  // What comes later may say anything.
  if (lateTexts.address && addresses.some((address) => files.get(address) !== here)) addresses.push(lateTexts.address);
  await Promise.all(addresses.map(get));
  return load();
}

/** The same for an `import()` of a module that another file carries: that file answers a function which returns it. */
export const __vitePreloadThunk = async <Module>(
  load: () => Promise<(() => Module) | undefined>,
  needed?: string[],
  importer?: string,
): Promise<Module | undefined> => (await __vitePreload(load, needed, importer))?.();
