/*
 * Adds a middleware to the development server that answers one path with an HTML file. The file is
 * read again for each request, so edits show after a reload.
 */
import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

/** Serves `/workbench.html` during development. The build doesn't contain this page. */
export function workbench(file: string): Plugin {
  return {
    name: 'workbench',
    apply: 'serve',
    configureServer(server) {
      server.middlewares.use(async (request, response, next) => {
        // Drops the query, so `/workbench.html?x=1` matches as well.
        const [path] = (request.url ?? '').split('?');
        if (path !== '/workbench.html') return next();
        response.setHeader('Content-Type', 'text/html');
        response.end(await server.transformIndexHtml(path, readFileSync(file, 'utf8'), request.originalUrl));
      });
    },
  };
}
