import { fileURLToPath } from 'node:url';
import { addDemoPatient } from './demo/patient';
import { StartProblem, start } from './start';
import { World } from './world';

const port = Number(process.env.PORT ?? 8080);
const host = process.env.HOST ?? '127.0.0.1';
const dist = process.argv.includes('--live') ? undefined : fileURLToPath(new URL('../dist/', import.meta.url));

const world = new World();
const { patient, password } = addDemoPatient(world, 'en', 'martha@example.com');

try {
  await start({ port, host, dist, world });
} catch (error) {
  if (!(error instanceof StartProblem)) throw error;
  console.error(error.message);
  process.exit(1);
}

console.log(`
  Open     http://localhost:${port}/demo
  Sign in  ${patient.email}, password ${password}
  Links    http://localhost:${port}/demo/links${dist ? '' : `\n  Controls http://localhost:${port}/workbench.html`}
`);
