import { resolve } from 'node:path';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { BuiltFiles } from './built-files';

/** Where the application's own pages come from. */
export interface Site {
  /** Answers with a file of the application, such as "home.en.html"; false when there is none. */
  send(request: FastifyRequest, reply: FastifyReply, file: string): Promise<boolean>;
}

declare module 'fastify' {
  interface FastifyInstance {
    site: Site;
  }
}

/** The build keeps the scripts of the service's own pages apart. */
export function builtSite(folder: string): Site {
  const [deployed, ofService] = [folder, `${resolve(folder)}-service`].map((name) => new BuiltFiles(name));
  return {
    send: async (...asked) => (await deployed!.send(...asked)) || ofService!.send(...asked),
  };
}

/** The pages from their sources, reloaded with every change. */
export async function liveSite(app: FastifyInstance): Promise<Site> {
  const { createServer } = await import('vite');
  const vite = await createServer({
    appType: 'custom',
    // Small pictures keep their addresses, where a clinic has its own.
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
