import { once } from 'node:events';
import { createServer } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { commands, type Engine } from './commands';
import { Programs } from './programs';

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as { port: number };
  server.close();
  return port;
}

/** Starts WebKit, the engine of Safari and of every browser on an iPhone, in the small browser of the Debian
 *  package. */
export async function startWebKit(userAgent?: string): Promise<Engine> {
  const programs = new Programs();
  const port = await freePort();
  const screen = { DISPLAY: await programs.openScreen(), GDK_BACKEND: 'x11', NO_AT_BRIDGE: '1' };
  // The folder of this file has settings that turn off animations, because each view that slides in takes half a
  // second.
  const settings = { XDG_CONFIG_DIRS: fileURLToPath(new URL('.', import.meta.url)) };
  programs.start('WebKitWebDriver', [`--port=${port}`], { env: { ...process.env, ...screen, ...settings } });

  async function request<Value>(method: string, path: string, body: object = {}): Promise<Value> {
    const reply = await fetch(`http://127.0.0.1:${port}/${path}`, {
      method,
      ...(method === 'POST' && { body: JSON.stringify(body) }),
    });
    const { value } = (await reply.json()) as { value: Value & { error?: string; message?: string } };
    if (value?.error) throw new Error(value.message || value.error);
    return value;
  }

  const isReady = () => request('GET', 'status').catch(() => false);
  while (!(await isReady())) await pause(20);
  const args = [
    '--automation',
    // Without its toolbar, the window can be as narrow as a phone.
    '--full-screen',
    '--enable-media-stream=true',
    '--enable-mock-capture-devices=true',
    ...(userAgent ? [`--user-agent=${userAgent}`] : []),
  ];
  const capabilities = { alwaysMatch: { 'webkitgtk:browserOptions': { args } } };
  const { sessionId } = await request<{ sessionId: string }>('POST', 'session', { capabilities });
  return {
    send(command, values) {
      const [, method, path] = commands[command];
      return request(method, `session/${sessionId}/${path}`, values);
    },
    async end() {
      try {
        await request('DELETE', `session/${sessionId}`);
      } finally {
        await programs.end();
      }
    },
  };
}
