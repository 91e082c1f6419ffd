import { config } from '../../../config';
import ownScript from './mp3-encoder.worker?worker&url';

/** Starts the worker that encodes MP3 files. A clinic's edition can replace the worker's script. */
export function startEncoder(): Worker {
  const script = new URL(config.mp3WorkerScript || ownScript, document.baseURI);
  // During development, the application's own script contains imports, so it must be loaded as a module.
  return new Worker(script, { type: config.mp3WorkerScript ? 'classic' : 'module' });
}
