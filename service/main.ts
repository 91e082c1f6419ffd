/*
 * Starts the demo service from the command line. It fills a new world with one demo patient,
 * starts the site on it and, with `--phone`, the phones as well, which work on the same world.
 * Only when all of this has succeeded does it print the addresses to open.
 */
import { fileURLToPath } from 'node:url';
import { addDemoPatient } from './demo/patient';
import { showMore } from './demo/visitor';
import { type Phones, startPhones } from './phone/start';
import { chosenPlace, StartProblem } from './place';
import { start } from './start';
import { World } from './world';

const { port, host } = chosenPlace;
/**
 * With `--live` there is no built site to serve, so `dist` stays undefined. The text printed below
 * then also offers the workbench.
 */
const dist = process.argv.includes('--live') ? undefined : fileURLToPath(new URL('../dist/', import.meta.url));

const world = new World();
const { patient, password } = addDemoPatient(world, 'en', 'martha@example.com');
showMore(patient);
// Paid consultations end after five days, so the one from last month is over and the patient is asked to pay again.
patient.customData.consultationEndTime = 5 * 86_400_000;

/**
 * Stays undefined without `--phone`, which leaves out the phones' addresses at the end.
 */
let phones: Phones | undefined;
try {
  await start({ port, host, dist, world });
  if (process.argv.includes('--phone')) phones = await startPhones(world, { port, host });
} catch (error) {
  // An expected problem ends the process with its message alone and exit code 1. Other errors are
  // thrown on and keep their stack.
  if (!(error instanceof StartProblem)) throw error;
  console.error(error.message);
  process.exit(1);
}

// Addresses such as 127.0.0.1 and 0.0.0.0 include this machine, so the links can use "localhost".
const name = /^(127|0|::|localhost)/.test(host) ? 'localhost' : host;
const site = `http://${name}:${port}`;
console.log(`
  ${site}/demo
      A demo patient is signed in: write to her doctors, book, pay, look at her records.
  ${site}/demo/links
      Links as partners, clinics and mails bring them. With one of them a doctor calls.
  ${site}/
      The sign-in: ${patient.email}, password ${password}${dist ? '' : `\n  ${site}/workbench.html\n      Every control in its states.`}

  Ctrl+C ends it.
`);
if (phones)
  console.log(`  iPhone   http://${name}:${phones.ios}   its watch, cuff and scale: http://${name}:${phones.ios}/health
  Android  http://${name}:${phones.android}

  Its console presses the phone's buttons: phone.pressBack(), phone.leave(), phone.comeBack(),
  phone.pressNotice({ type: 'treatmentReminder' }), phone.openLink('/app-request/open-unread-messages/1')
`);
