import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vite';
import { separateControls } from '../build/controls.ts';
import { lazyFiles } from '../build/lazy-files.ts';
import { templates } from '../build/templates.ts';
import { texts } from '../build/texts.ts';

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url));

/** Builds pages that only tests open and that aren't part of the product. A built page loads with a few requests, and
 *  one from the development server with hundreds. */
export default defineConfig({
  root: here('..'),
  appType: 'mpa',
  base: './',
  plugins: [texts(), separateControls(), lazyFiles(), templates()],
  resolve: { alias: { 'vue-router': here('../src/toolkit/no-router.ts') } },
  build: {
    outDir: 'dist-tests',
    target: 'es2022',
    rolldownOptions: {
      input: ['src/workbench/page.html', 'tests/navigation-app/index.html'],
      checks: { pluginTimings: false, bundlerTimings: false },
      treeshake: { moduleSideEffects: [{ test: /@ionic\/core\/components\//, sideEffects: false }] },
    },
  },
});
