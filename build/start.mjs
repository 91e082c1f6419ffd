// npm start: builds the application and runs it with the local service. With --live the pages follow their sources.
import { build, give, installPackages } from './setup.mjs';

installPackages();
if (!process.argv.includes('--live')) {
  console.log('Building …');
  if (!build()) give('The build failed; the reason stands above.');
}
const { register } = await import('tsx/esm/api');
register();
await import('../service/main.ts');
