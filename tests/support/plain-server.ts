/*
 * Serves the built files from a small HTTP server and hands requests for the service on to it. A
 * request is first compared with the service's addresses, then with the table of pages, and then
 * looked up below `/m/`; what is not found gets 404. `update` changes the shared `version`, from
 * which both the names inside the served text and the accepted asset names follow.
 */
import { readdir, readFile } from 'node:fs/promises';
import { createServer, request as forward, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { fileURLToPath } from 'node:url';
import { typeOf } from '../../service/http/content-types';

const dist = new URL('../../dist/', import.meta.url);

/** Files of the build, by the addresses that docs/server.md names. */
const files: [RegExp, string][] = [
  [/^\/m\/$/, 'home.en.html'],
  [/^\/m-login\/$/, 'login.en.html'],
  [/^\/image$/, 'image.en.html'],
  [/^\/openPdf$/, 'openPdf.html'],
  [/^\/(redirect-proxy|payment-redirect)$/, 'payment-redirect.en.html'],
  [/^\/payment-result\/card$/, 'payment-card.en.html'],
  [/^\/(payment|hyperpay|1merchant)-result\//, 'payment-result.en.html'],
];

/** Addresses of the service, and of outside systems that it simulates. Everything else comes from the build. */
const OF_SERVICE =
  /^\/(api|auth|user-data|sse|check-order|trackClient\w+|identity|ip-lookup|providers|shares)\b|^\/m\/config\.js$/;

/**
 * Matches names such as `main-a1B2c3D4.js`, and captures the part before the ending so that a
 * version can go between them.
 */
const NAME_WITH_SUM = /([\w~.-]+-[\w-]{8})\.(js|css)\b/g;

export interface PlainServer {
  url: string;
  /** Installs a newer version: the same files, all of them with other names. */
  update(): void;
  stop(): void;
}

/** Serves `dist/` as it is, and passes on only requests for the service. */
export async function startPlainServer(service: URL): Promise<PlainServer> {
  // Only names that really exist among the assets are renamed; other text that happens to look
  // like one stays.
  const own = new Set(await readdir(new URL('assets/', dist)));
  let version = '';
  const renamed = (text: string) =>
    text.replace(NAME_WITH_SUM, (name, start, type) => (own.has(name) ? `${start}${version}.${type}` : name));
  const read = async (name: string) => {
    const isAsset = name.startsWith('assets/') && /\.(js|css)$/.test(name);
    // After one update, `main-a1B2c3D4.newer.js` is found but `main-a1B2c3D4.js` is not, as if the
    // old files were gone. Before it, the version is empty and the dot alone passes.
    if (isAsset && !name.includes(`${version}.`)) return;
    const body = await readFile(fileURLToPath(new URL(name.replace(version, ''), dist))).catch(() => undefined);
    return version && /\.(js|css|html)$/.test(name) ? body && renamed(body.toString()) : body;
  };
  const hand = (request: IncomingMessage, response: ServerResponse) => {
    const { headers, method, url: path } = request;
    const handed = forward({ host: service.hostname, port: service.port, headers, method, path }, (reply) => {
      response.writeHead(reply.statusCode!, reply.headers);
      reply.pipe(response);
    });
    // If the browser leaves, the request to the service ends too; otherwise an event stream would
    // stay open there.
    response.on('close', () => handed.destroy());
    // The reply may have begun already, so a failure cuts the connection instead of sending a
    // status.
    handed.on('error', () => response.destroy());
    request.pipe(handed);
  };
  const server = createServer(async (request, response) => {
    const { pathname } = new URL(request.url!, service);
    if (OF_SERVICE.test(pathname)) return hand(request, response);
    const name = files.find(([address]) => address.test(pathname))?.[1] ?? /^\/m\/(.+)/.exec(pathname)?.[1];
    const body = name && (await read(name));
    response.writeHead(body ? 200 : 404, {
      'Content-Type': typeOf(name ?? ''),
      'Content-Security-Policy': "frame-ancestors 'self'",
      'X-Content-Type-Options': 'nosniff',
    });
    response.end(body);
  });
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, service.hostname, resolve));
  const { port } = server.address() as AddressInfo;
  return {
    url: `http://${service.hostname}:${port}/`,
    // Adds to the version instead of setting it, so a second update gives new names again.
    update() {
      version += '.newer';
    },
    stop() {
      server.close();
      // `close` only refuses new connections, and open event streams would keep the server alive.
      server.closeAllConnections();
    },
  };
}
