import { readFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import files from '@fastify/static';
import fastify from 'fastify';
import { features } from './features';
import { World } from './world';

const port = Number(process.env.PORT ?? 8080);
const dist = fileURLToPath(new URL('../dist/', import.meta.url));

const app = fastify();
const world = new World();
app.register(files, { root: dist, prefix: '/m/', index: false });
app.get('/m/', async (_request, reply) => reply.type('text/html').send(await readFile(`${dist}home.en.html`)));
for (const feature of features) feature(app, world);

await app.listen({ port, host: '127.0.0.1' });
console.log(`http://localhost:${port}/m/?desktop=1`);
