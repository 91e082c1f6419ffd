import { fileURLToPath } from 'node:url';
import { StartProblem, start } from './start';

const port = Number(process.env.PORT ?? 8080);
const host = process.env.HOST ?? '127.0.0.1';
const dist = process.argv.includes('--live') ? undefined : fileURLToPath(new URL('../dist/', import.meta.url));

try {
  await start({ port, host, dist });
} catch (error) {
  if (!(error instanceof StartProblem)) throw error;
  console.error(error.message);
  process.exit(1);
}

console.log(`
  Open  http://localhost:${port}/demo
`);
