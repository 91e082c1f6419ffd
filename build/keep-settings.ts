import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import type { Plugin } from 'vite';

/** The settings of a deployment outlast the next build, which empties their folder. */
export function keepSettings(): Plugin {
  let file: string;
  let settings: Buffer | undefined;
  return {
    name: 'keep-settings',
    apply: 'build',
    configResolved({ build, root }) {
      file = join(resolve(root, build.outDir), 'config.js');
      if (existsSync(file)) settings = readFileSync(file);
    },
    writeBundle() {
      if (settings) writeFileSync(file, settings);
    },
  };
}
