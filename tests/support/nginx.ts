/*
 * Runs a real nginx in a temporary folder, with the example configuration from docs/server.md
 * adapted to it. `startNginx` links the built pages, creates a certificate, writes the
 * configuration and then spawns the server, which needs all of these when it starts. It returns
 * without waiting until nginx accepts connections. The returned object owns the process and the
 * folder, and `stop` ends both.
 */
import { execFileSync, spawn } from 'node:child_process';
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { findNginx } from '../../build/browsers.mjs';
import { application, webServer } from './addresses';

const root = (path: string) => fileURLToPath(new URL(`../../${path}`, import.meta.url));

/** Returns the values that replace those in the example of docs/server.md, as an operator would change them. */
const ownValues = (folder: string) => ({
  'listen 443 ': `listen 127.0.0.1:${webServer.port} `,
  '/etc/ssl/patients.example.pem': join(folder, 'certificate.pem'),
  '/etc/ssl/patients.example.key': join(folder, 'certificate.key'),
  '/srv/patients': join(folder, 'dist'),
  '/var/log/nginx/': `${folder}/`,
  'http://127.0.0.1:8080': application.url.slice(0, -1),
});

/**
 * Takes the first nginx block that closes with a brace on its own line. Each value is replaced
 * once, at its first place, and an absent one throws, so that a changed document fails here and
 * not as a puzzling error of nginx.
 */
function readExample(folder: string): string {
  const [, example] = /```nginx\n([\s\S]*?\n\})\n```/.exec(readFileSync(root('docs/server.md'), 'utf8'))!;
  return Object.entries(ownValues(folder)).reduce((text, [value, own]) => {
    if (!text.includes(value)) throw new Error(`The example for nginx in docs/server.md has no "${value}" any more.`);
    return text.replace(value, own);
  }, example!);
}

/**
 * Relative paths in the configuration start at the folder given with `-p`, so nginx keeps its
 * temporary files there and needs no system folders.
 */
const temporary = ['client_body', 'proxy', 'fastcgi', 'uwsgi', 'scgi'];

/** Returns the complete configuration of nginx: the system's own settings with this `server` in them. */
const around = (server: string) => `
daemon off;
user root root;
pid nginx.pid;
events {}
http {
  include /etc/nginx/mime.types;
  default_type application/octet-stream;
  access_log access.log;
  ${temporary.map((name) => `${name}_temp_path ${name};`).join(' ')}
  ${server}
}`;

export interface Nginx {
  /** Stores the clinic's settings beside the pages. */
  writeSettings(text: string): void;
  /** returns everything that nginx has logged */
  readLogs(): string;
  stop(): Promise<void>;
}

/** Starts nginx in front of the built pages and the service, configured as in docs/server.md. */
export function startNginx(): Nginx {
  const folder = mkdtempSync(join(tmpdir(), 'nginx-'));
  const inFolder = (name: string) => join(folder, name);
  mkdirSync(inFolder('dist'));
  // `config.js` is not linked, because `writeSettings` would then write through the link into the
  // real build.
  for (const name of readdirSync(root('dist')))
    if (name !== 'config.js') symlinkSync(root(`dist/${name}`), inFolder(`dist/${name}`));
  // Split at spaces below, so no argument may contain one.
  const certificate = '-x509 -nodes -newkey rsa:2048 -subj /CN=patients.example -days 2 -keyout certificate.key';
  execFileSync('openssl', ['req', ...certificate.split(' '), '-out', 'certificate.pem'], {
    cwd: folder,
    stdio: 'pipe',
  });
  writeFileSync(inFolder('nginx.conf'), around(readExample(folder)));
  const server = spawn(findNginx(), ['-p', folder, '-c', 'nginx.conf', '-e', 'error.log'], { stdio: 'inherit' });
  // Listens from the start, so that `stop` also resolves if nginx has ended earlier. `daemon off`
  // keeps nginx itself as the child whose exit is seen here.
  const ended = new Promise<void>((resolve) => server.once('exit', () => resolve()));
  return {
    writeSettings: (text) => writeFileSync(inFolder('dist/config.js'), text),
    readLogs: () =>
      readdirSync(folder)
        .filter((name) => name.endsWith('.log'))
        .map((name) => readFileSync(inFolder(name), 'utf8'))
        .join(''),
    async stop() {
      server.kill();
      // The folder must outlast the process, which may still write its logs there.
      await ended;
      rmSync(folder, { recursive: true });
    },
  };
}
