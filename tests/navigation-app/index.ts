import { extname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { test as base, type Page } from '@playwright/test';
import vue from '@vitejs/plugin-vue';
import { build, type Rolldown } from 'vite';

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url));

/** Every name below "localhost" counts as safe, and nothing has to listen there. */
const SITE = 'http://navigation.localhost/';

const types: Record<string, string> = { '.js': 'text/javascript', '.css': 'text/css', '.html': 'text/html' };

type Files = Map<string, string | Uint8Array>;

async function buildFiles(): Promise<Files> {
  const result = (await build({
    configFile: false,
    logLevel: 'error',
    root: here('.'),
    plugins: [vue()],
    define: { 'process.env.NODE_ENV': '"production"' },
    resolve: { alias: { 'vue-router': here('../../src/toolkit/no-router.ts') } },
    build: { write: false, minify: false, target: 'es2022' },
  })) as Rolldown.RolldownOutput;
  return new Map(result.output.map((file) => [file.fileName, file.type === 'chunk' ? file.code : file.source]));
}

async function serve(page: Page, files: Files): Promise<void> {
  await page.route(`${SITE}**`, (route) => {
    const path = new URL(route.request().url()).pathname.slice(1) || 'index.html';
    const body = files.get(path);
    if (body === undefined) return route.fulfill({ status: 404 });
    return route.fulfill({ body: Buffer.from(body), contentType: types[extname(path)] });
  });
}

/** A small application on the shell's navigation, built in memory for these tests alone: two sections with views inside,
 *  whatever the product's features do. */
export const test = base.extend<{ baseURL: string }, { files: Files }>({
  // biome-ignore lint/correctness/noEmptyPattern: the test runner reads the names of the parts that are asked for
  files: [async ({}, use) => use(await buildFiles()), { scope: 'worker' }],
  baseURL: SITE,
  page: async ({ page, files }, use) => {
    await serve(page, files);
    await use(page);
  },
});
