/*
 * Checks how pages are chosen, translated, compressed and served, by sending requests with
 * `inject` and so without a network port. The shared service runs on a tiny build in a temporary
 * folder, which must be written before the service is created. Tests that need another state make
 * their own folder, service or partner site.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { builtSite } from '../http/site';
import { createPartnerSite } from '../partner/site';
import { createService } from '../server';
import { World } from '../world';

let service: FastifyInstance;
let cookie: string;
const dist = mkdtempSync(join(tmpdir(), 'dist-'));

beforeAll(async () => {
  mkdirSync(join(dist, 'assets'));
  // About 2,500 characters of repeated text, so that the compressed script can be expected to stay
  // below 100 bytes.
  writeFileSync(join(dist, 'assets', 'app-1a2b.js'), `export default '${'long '.repeat(500)}';`);
  for (const name of ['home', 'login'])
    for (const language of ['en', 'de', 'bg'])
      writeFileSync(join(dist, `${name}.${language}.html`), `${name} ${language} <script src="/m/assets/app-1a2b.js">`);
  service = await createService(() => builtSite(dist));
  const patient = await service.inject({ method: 'POST', url: '/control/patients', payload: { language: 'de' } });
  cookie = Object.values(patient.json().cookie).join('=');
});
afterAll(() => service.close());

const phone = 'Mozilla/5.0 (Linux; Android 14; Pixel 7)';

// Each row holds an address, headers and the expected result. `signedIn` is no header but asks for
// the patient's cookie. In the fifth row French isn't offered, so Bulgarian with 0.8 wins over
// English with 0.5. The language of a signed-in patient wins over the header, and any cookie, even
// of an ended session, leads to the home page.
test.each([
  ['/', {}, '/m-login/?desktop=1'],
  ['/', { 'user-agent': phone }, '/m-login/'],
  ['/', { cookie: 'vemora-80=ended' }, '/m/?desktop=1'],
  ['/m-login/?desktop=1', { signedIn: 'yes' }, 'login de'],
  ['/m-login/', { 'accept-language': 'fr-FR, bg;q=0.8, en;q=0.5' }, 'login bg'],
  ['/m-login/', { 'accept-language': 'bg', cookie: 'language=en' }, 'login en'],
  ['/m/', { 'accept-language': 'bg', signedIn: 'yes' }, 'home de'],
  ['/m/', { 'accept-language': 'fr' }, 'home en'],
])('%s with %j leads to %s', async (url, { signedIn, ...headers }: Record<string, string>, target) => {
  const reply = await service.inject({ url, headers: signedIn ? { ...headers, cookie } : headers });
  // A redirect is judged by its address, a page by the text before its script: "login de <script"
  // gives "login de".
  expect(reply.headers.location ?? reply.body.split(' <')[0]).toBe(target);
});

test('both pages take a script from one address, compressed and kept for good', async () => {
  const [home, login] = await Promise.all(['/m/', '/m-login/'].map((url) => service.inject(url)));
  const [, address] = /src="([^"]+)"/.exec(home!.body)!;
  expect(login!.body).toContain(`src="${address}"`);
  const script = await service.inject({ url: address, headers: { 'accept-encoding': 'gzip, br' } });
  expect(script.headers).toMatchObject({
    'content-encoding': 'br',
    'cache-control': expect.stringContaining('immutable'),
  });
  expect(script.rawPayload.length).toBeLessThan(100);
  const again = await service.inject({ url: address, headers: { 'if-none-match': String(script.headers.etag) } });
  expect(again.statusCode).toBe(304);
});

test('the pages around the application speak the language of their reader', async () => {
  const pages = [
    [service, '/site/'],
    [createPartnerSite(new World(), 0), '/search/doctors'],
  ] as const;
  for (const language of ['en', 'de', 'bg'])
    for (const [site, url] of pages) {
      const { body } = await site.inject({ url, headers: { 'accept-language': language } });
      expect(body).toContain(`<html lang="${language}">`);
      // Every placeholder in the page must have been replaced by a text.
      expect(body).not.toMatch(/%[a-z]+%/i);
    }
});

test('the next build in the same folder takes nothing away from those who are served', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'dist-'));
  writeFileSync(join(folder, 'home.en.html'), 'home');
  // The folder is deleted before the first request, so this passes only if the service already
  // holds the content of the files.
  const running = await createService(() => builtSite(folder));
  rmSync(folder, { recursive: true });
  expect((await running.inject('/m/home.en.html')).body).toBe('home');
  await running.close();
});

test('no address leads out of the folder of the build', async () => {
  writeFileSync(`${dist}-secret.txt`, 'secret');
  // The file lies beside the folder and its path begins with the same text as the folder's path.
  // Comparing the beginnings of paths without a closing separator would therefore let it through.
  const name = `../${basename(dist)}-secret.txt`;
  // `send` is called directly, because parsing a URL would resolve the ".." before the name
  // arrived here. The empty request and reply are enough as long as nothing is sent.
  expect(await builtSite(dist).send({ headers: {} } as FastifyRequest, {} as FastifyReply, name)).toBe(false);
});
