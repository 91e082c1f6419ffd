// npm start: builds the application and runs it with the local service. With --live the pages follow their sources, with
// --phone there are an iPhone and an Android phone as well.
import { build, buildForPhone, give, installPackages } from './setup.mjs';

installPackages();
const { register } = await import('tsx/esm/api');
register();
if (!process.argv.includes('--live')) {
  // Before the build: it takes a while, and a service that runs here already would lose its files meanwhile.
  const { chosenPlace, tryPlace } = await import('../service/place.ts');
  await tryPlace(chosenPlace).catch(({ message }) => give(message));
  console.log('Building …');
  if (!build() || (process.argv.includes('--phone') && !buildForPhone()))
    give('The build failed; the reason stands above.');
}
await import('../service/main.ts');
