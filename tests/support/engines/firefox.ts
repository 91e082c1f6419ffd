import { once } from 'node:events';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { commands, type Engine } from './commands';
import { Programs } from './programs';

const settings = {
  'marionette.port': 0,
  // Without a screen, Firefox would report no mouse. These values stand for one that points exactly and can hover.
  'ui.primaryPointerCapabilities': 6,
  'ui.allPointerCapabilities': 6,
  // Turns off animations, because each view that slides in takes half a second.
  'ui.prefersReducedMotion': 1,
  // simulated camera and microphone, which every page may use
  'media.navigator.streams.fake': true,
  'media.navigator.permission.disabled': true,
};

/** Settings of Firefox, by their names in "about:config". */
export type FirefoxSettings = Record<string, string | number | boolean>;

type Answer = [type: 1, id: number, error: { message: string } | null, value: { value?: unknown } | unknown[]];

/** Starts Firefox, which takes commands without a driver. Each command is a text that begins with its length. */
export async function startFirefox(userAgent?: string, wishes: FirefoxSettings = {}): Promise<Engine> {
  const programs = new Programs();
  const profile = await mkdtemp(join(tmpdir(), 'firefox-'));
  const agent = userAgent && { 'general.useragent.override': userAgent };
  const lines = Object.entries({ ...settings, ...agent, ...wishes });
  await writeFile(
    join(profile, 'user.js'),
    lines.map((line) => `user_pref(${JSON.stringify(line).slice(1, -1)});\n`),
  );
  const args = ['--headless', '--kiosk', '--marionette', '--no-remote', '--profile', profile];
  // Starts without a loudspeaker, like many office computers.
  programs.start('firefox-esr', args, { env: { ...process.env, ALSA_CONFIG_PATH: '/dev/null', PULSE_SERVER: 'none' } });

  const readPort = () => readFile(join(profile, 'MarionetteActivePort'), 'utf8').catch(() => '');
  let port = '';
  while (!port) {
    await pause(20);
    port = await readPort();
  }
  const line = connect(Number(port), '127.0.0.1');
  const waiting = new Map<number, (answer: Answer) => void>();
  let arrived = Buffer.alloc(0);
  line.on('data', (data) => {
    arrived = Buffer.concat([arrived, data]);
    for (;;) {
      const start = arrived.indexOf(':') + 1;
      const end = start + Number(arrived.subarray(0, start - 1));
      if (!start || arrived.length < end) return;
      const answer: Answer = JSON.parse(arrived.subarray(start, end).toString());
      arrived = arrived.subarray(end);
      waiting.get(answer[1])?.(answer);
    }
  });
  // Skips the greeting.
  await once(line, 'data');

  let count = 0;
  async function request<Value>(command: string, values: object = {}): Promise<Value> {
    const id = ++count;
    const text = JSON.stringify([0, id, command, values]);
    line.write(`${Buffer.byteLength(text)}:${text}`);
    const [, , error, value] = await new Promise<Answer>((resolve) => waiting.set(id, resolve));
    waiting.delete(id);
    if (error) throw new Error(error.message);
    return (value && 'value' in value ? value.value : value) as Value;
  }

  await request('WebDriver:NewSession');
  return {
    send: (command, values) => request(commands[command][0], values),
    async end() {
      line.destroy();
      await programs.end();
      await rm(profile, { recursive: true });
    },
  };
}
