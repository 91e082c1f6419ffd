import { config } from '../../../config';
import ownScript from './mp3-encoder.worker?worker&url';

/** An edition may bring an encoder of its own. */
export function startEncoder(): Worker {
  const script = new URL(config.mp3WorkerScript || ownScript, document.baseURI);
  // The build's own one is a module while it is being developed.
  return new Worker(script, { type: config.mp3WorkerScript ? 'classic' : 'module' });
}
