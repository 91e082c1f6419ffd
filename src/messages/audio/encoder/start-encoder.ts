import { config } from '../../../config';
import type { Services } from '../../../shell/services';
import ownScript from './mp3-encoder.worker?worker&url';

/** The phone's copy in memory, which lasts as long as the page. */
let copy: Promise<string> | undefined;

/** An edition may bring an encoder of its own. */
export async function startEncoder({ nativeShell }: Pick<Services, 'nativeShell'>): Promise<Worker> {
  const script = new URL(config.mp3WorkerScript || ownScript, document.baseURI).href;
  // The build's own one is a module while it is being developed.
  const type = config.mp3WorkerScript ? 'classic' : 'module';
  // There no worker starts from the application's own files.
  const isFromMemory = nativeShell.isPresent && nativeShell.device.system === 'ios';
  if (isFromMemory) copy ??= readCopy(script, nativeShell);
  return new Worker((await copy) ?? script, { type });
}

async function readCopy(script: string, nativeShell: Services['nativeShell']): Promise<string> {
  const folder = new URL('.', document.baseURI).href;
  const text = await nativeShell.readOwnFile(script.slice(folder.length));
  return URL.createObjectURL(new Blob([text], { type: 'text/javascript' }));
}
