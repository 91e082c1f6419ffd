import type { FastifyInstance } from 'fastify';
import { WebSocketServer } from 'ws';
import { Database } from './database';
import { PageLine } from './page-line';

export { Database } from './database';

/** Stands in for the hosted database through which calls find each other. */
export function callDatabase(app: FastifyInstance): Database {
  const database = new Database();
  const lines = new WebSocketServer({ noServer: true });
  app.server.on('upgrade', (request, socket, head) => {
    // Others may wait for lines of their own here, such as the one that reloads pages during development.
    if (!request.url?.startsWith('/.ws?')) return;
    lines.handleUpgrade(request, socket, head, (line) => new PageLine(line, database, request.headers.host!));
  });
  app.addHook('preClose', async () => {
    for (const line of lines.clients) line.terminate();
  });
  return database;
}
