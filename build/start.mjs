// npm start: builds the application and runs it with the local service
//   --live    reloads the pages after each change
//   --phone   adds a simulated iPhone and a simulated Android phone
import { build, buildForPhone, give, installPackages } from './setup.mjs';

installPackages();
const { register } = await import('tsx/esm/api');
register();
if (!process.argv.includes('--live')) {
  // Checks before the build whether the port is free. If a service already runs there, the build would delete the files
  // that this service uses.
  const { chosenPlace, tryPlace } = await import('../service/place.ts');
  await tryPlace(chosenPlace).catch(({ message }) => give(message));
  console.log('Building …');
  if (!build() || (process.argv.includes('--phone') && !buildForPhone()))
    give('The build failed; the reason stands above.');
}
await import('../service/main.ts');
