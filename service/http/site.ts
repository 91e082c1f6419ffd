import { resolve } from 'node:path';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { BuiltFiles } from './built-files';

/** Source of the application's pages: the finished build, or live reload during development. */
export interface Site {
  /** Resolves with false if the finished build has no such file. Live reload replies with 404 itself. */
  send(request: FastifyRequest, reply: FastifyReply, file: string): Promise<boolean>;
}

declare module 'fastify' {
  interface FastifyInstance {
    site: Site;
  }
}

/** Serves the finished build. Scripts for the service's own pages are in a separate folder, `…-service`. */
export function builtSite(folder: string): Site {
  const [deployed, ofService] = [folder, `${resolve(folder)}-service`].map((name) => new BuiltFiles(name));
  return {
    send: async (...asked) => (await deployed!.send(...asked)) || ofService!.send(...asked),
  };
}

/** Serves the pages from their sources, with live reload. */
export async function liveSite(app: FastifyInstance): Promise<Site> {
  const { createServer } = await import('vite');
  const vite = await createServer({
    appType: 'custom',
    // Small pictures aren't inlined, because a clinic may replace the file at their address.
    build: { assetsInlineLimit: 0 },
    server: { middlewareMode: true, hmr: { server: app.server } },
  });
  app.addHook('onClose', () => vite.close());
  return {
    send: (request, reply, file) =>
      new Promise((resolve) => {
        request.raw.url = `/${file}`;
        reply.raw.once('finish', () => resolve(true));
        reply.hijack();
        vite.middlewares(request.raw, reply.raw, () => {
          reply.raw.writeHead(404).end();
        });
      }),
  };
}
