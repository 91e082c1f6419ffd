import { fileURLToPath } from 'node:url';
import vue from '@vitejs/plugin-vue';

/** Compiles the Vue templates of all pages and tests. */
export const templates = () =>
  vue({
    features: { optionsAPI: false },
    template: {
      compilerOptions: { runtimeModuleName: fileURLToPath(new URL('../src/toolkit/drawing.ts', import.meta.url)) },
    },
  });
