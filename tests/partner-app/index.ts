/*
 * Builds the metadata of an installed care protocol for the tests. Vite bundles the exercises into
 * a script with the global name `Lib`, and the source of a base class follows it as a footer. That
 * bundle becomes the first component, and a small component for each exercise extends the class
 * with the exercise's name filled in.
 */
import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { build, type Rolldown } from 'vite';
import type { InstalledProtocol } from '../../src/doctors';

/**
 * Resolves against this module's own address, so the directory from which the tests are started
 * makes no difference.
 */
const here = (file: string) => fileURLToPath(new URL(file, import.meta.url));

/** Code of a class that each component of the app extends. */
const COACH = `
const UNIT_OF_ALL = 'today';
class Coach {
  constructor(protocol, locals, vm) { Object.assign(this, { protocol, vm }) }
  minutesOf(exercise) {
    const last = (this.protocol.clientItems ?? []).findLast((item) => item.exercise === exercise);
    return last ? Lib.inMinutes(last.minutes) + ' ' + UNIT_OF_ALL : '';
  }
  /** with a page that it makes itself */
  async ask() {
    const page = document.createElement('div');
    page.innerHTML = '<label>Goal <input data-bind="value: component.goal"></label><button data-action="finish">Set</button>';
    const answer = await vemo.client.protocolService.startPages([page], { type: 'goal' }, this.vm, {});
    await this.vm.recordData({ componentId: 'walk', actions: [{ type: 'copy' }], items: [answer] });
  }
  goal() { return (this.protocol.clientItems ?? []).findLast(({ type }) => type === 'goal')?.goal }
}`;

/**
 * The expressions are source text, so the name is written into them here: for 'walk', `last` calls
 * `this.minutesOf('walk')`.
 */
const component = (name: string) => ({
  componentId: name,
  expressions: `exports.default = class extends Coach {
    last() { return this.minutesOf('${name}') }
    record([item]) { return { ...item, exercise: '${name}' } }
  }`,
  meta: { actions: [{ type: 'expression' as const, event: 'complete' as const, expression: 'record' }] },
});

/** Builds a care protocol as a partner would, with a bundled script for its page. */
export async function partnerApp(): Promise<InstalledProtocol['meta']> {
  // Nothing is written to disk, so the code is taken from the result, which is a list with one
  // entry for the one format.
  const [built] = (await build({
    configFile: false,
    logLevel: 'error',
    build: {
      write: false,
      lib: { entry: here('exercises.ts'), name: 'Lib', formats: ['iife'] },
      rolldownOptions: { output: { banner: '"use strict";', footer: COACH } },
    },
  })) as Rolldown.RolldownOutput[];
  return {
    name: 'Every day',
    key: 'every-day',
    icon: '<img src="/icons/icon-180.png" alt="">',
    layout: readFileSync(here('layout.html'), 'utf8'),
    locals: { en: "exports.default = { walk: 'Walking', swim: 'Swimming' }" },
    components: [{ componentId: 'vendor', expressions: built!.output[0].code }, ...['walk', 'swim'].map(component)],
  };
}
