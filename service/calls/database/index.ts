import type { FastifyInstance } from 'fastify';
import { WebSocketServer } from 'ws';
import { Database } from './database';
import { PageLine } from './page-line';

export { Database } from './database';

/** Stands in for the hosted real-time database through which the sides of a call find each other. */
export function callDatabase(app: FastifyInstance): Database {
  const database = new Database();
  const lines = new WebSocketServer({ noServer: true });
  app.server.on('upgrade', (request, socket, head) => {
    // Other WebSockets may connect to the same server, such as the one for live reload during development.
    if (!request.url?.startsWith('/.ws?')) return;
    lines.handleUpgrade(request, socket, head, (line) => new PageLine(line, database, request.headers.host!));
  });
  app.addHook('preClose', async () => {
    for (const line of lines.clients) line.terminate();
  });
  return database;
}
