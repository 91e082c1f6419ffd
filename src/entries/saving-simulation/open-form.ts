import { expect, vi } from 'vitest';
import { ConfirmAppointmentViewModel } from '../../booking/confirmation/confirm-appointment-view-model';
import { ProfileEditViewModel } from '../../profile/edit/profile-edit-view-model';
import { dice } from '../../records/reminders/simulation/dice';
import type { ViewCallbacks } from '../../shell/navigation/view-entry';
import { plainCopy } from '../../toolkit';
import { device, forms } from './played-forms';
import { fates, PlayedLine, press } from './played-line';

const STEPS = 12;
/** Allergies that the patient adds and removes. The other device only changes allergies that aren't in this list. */
const ALLERGIES = ['Latex', 'Pollen'];

/** Simulates a form that stays open until it is saved, while another device changes its record and replies get lost. */
export class OpenForm {
  readonly steps: string[] = [];
  readonly #roll: (sides: number) => number;
  readonly #row: (typeof forms)[number];
  readonly #record: Record<string, unknown> & { allergies?: string[] };
  /** Text in the record when the patient began to edit it. If another device has changed the text since then, the form
   *  asks the patient before it replaces the other device's text. Otherwise, the form saves without a question. */
  #first = '';
  #form: unknown;
  #isClosed = false;
  /** Whether the last part of the simulation has begun. In this part, the connection is good, and no other device
   *  changes the record. */
  #isQuiet = false;
  readonly #line: PlayedLine;
  #count = 0;
  /** The simulation numbers all texts that it enters, such as "mine7@example.com". This is the last number that was
   *  used before the form was opened. Texts with a higher number were entered since then. */
  #countBefore = 0;
  #isAnew = false;
  #wrong = '';
  #theirs: string[] = [];
  /** Stored texts that the form has asked about before saving, and that the patient has agreed to replace. */
  readonly #replaced = new Set<string>();

  constructor(seed: number) {
    this.#roll = dice(seed);
    this.#line = new PlayedLine(this.#roll);
    this.#row = this.#one(forms);
    this.#record = plainCopy(this.#row.record);
  }

  async live(): Promise<void> {
    const line = this.#line;
    const here = device(this.#record, {
      read: () => line.read(),
      write: (store) => line.write(line.fate === 'late' ? store : () => this.#store(store)),
    });
    const { dialogs, loadingTool, viewService } = here.services;
    dialogs.showMessage = async (error) => void this.steps.push(`reads: ${error}`);
    dialogs.showConfirmWithOptions = async ({ message }) => this.#answer(message);
    loadingTool.tellSaved = () => this.#close();
    viewService.leave = () => this.#close();
    const open = async () => {
      this.#line.fate = 'stored';
      this.steps.push(`opens ${(this.#row.form as unknown as { name: string }).name}`);
      if (!this.#first || !this.#row.question) this.#first = this.stored;
      this.#countBefore = this.#count;
      this.#isAnew = Boolean(this.#form);
      this.#form = await this.#row.open(plainCopy(this.#record), here);
    };
    await open();
    if (this.#roll(2)) Object.assign(this.#record, plainCopy(this.#row.there));
    this.#theirs = (this.#record.allergies ?? []).filter((name) => !ALLERGIES.includes(name));
    const steps = [this.#type, this.#type, this.#putBack, this.#changeElsewhere, this.#wait, this.#press, this.#press];
    if (this.#form instanceof ProfileEditViewModel) steps.push(this.#changeList, this.#changeList);
    // Never reopens the appointment form, because the reopened form may lack the field that the simulation fills in.
    else if (!(this.#form instanceof ConfirmAppointmentViewModel)) steps.push(open);
    for (let step = 0; step < STEPS && !this.#isClosed; step++) {
      await this.#one(steps)();
      if (this.#isClosed && !this.#row.question && !this.#roll(2)) this.#goOn();
    }
    this.#isQuiet = true;
    for (let tries = 0; !this.#isClosed; tries++) {
      expect(tries, 'tries until it is saved').toBeLessThan(2);
      if (!this.entered) await this.#type();
      await this.#press('stored');
    }
    // A form without changes closes at once, even if an older save is still delayed. That save may change the record
    // later, so the check below would fail although nothing is wrong.
    if (this.#isAnew && this.entered === this.#first) return;
    const saved = JSON.stringify(this.#record);
    await vi.advanceTimersByTimeAsync(30_000);
    expect(JSON.stringify(this.#record), 'what comes late').toBe(saved);
  }

  get entered(): string {
    const [holder, name] = this.#row.text[0](this.#form);
    return (holder as Record<string, string>)[name] ?? '';
  }

  set entered(text: string) {
    const [holder, name] = this.#row.text[0](this.#form);
    (holder as Record<string, string>)[name] = text;
  }

  get stored(): string {
    const [holder, name] = this.#row.text[1](this.#record);
    return (holder as Record<string, string>)[name] ?? '';
  }

  set stored(text: string) {
    const [holder, name] = this.#row.text[1](this.#record);
    (holder as Record<string, string>)[name] = text;
  }

  readonly #type = async (): Promise<void> => {
    this.entered = `mine${++this.#count}@example.com`;
    this.steps.push(`types ${this.entered}`);
  };

  readonly #putBack = async (): Promise<void> => {
    this.entered = this.#first;
    this.steps.push(`puts back ${this.entered}`);
    const isFree = (this.#form as ViewCallbacks).hasUnsavedChanges?.() === false;
    if (isFree && !this.#isForeign(this.stored) && this.stored !== this.entered)
      this.#wrong ||= `nobody asks who leaves ${this.stored} in the record`;
  };

  readonly #changeList = async (): Promise<void> => {
    const form = this.#form as ProfileEditViewModel;
    const name = this.#one(ALLERGIES);
    const row = form.allergies.find((one) => one.name === name);
    if (row) form.onDeleteAllergy({ data: row });
    else form.addAllergy(name);
    this.steps.push(`allergies: ${form.getAllergiesAsPlainArray()}`);
  };

  readonly #changeElsewhere = async (): Promise<void> => {
    this.stored = `theirs${++this.#count}@example.com`;
    this.steps.push(`the other device stores ${this.stored}`);
  };

  readonly #wait = async (): Promise<void> => {
    await vi.advanceTimersByTimeAsync(this.#roll(10_000));
  };

  readonly #press = async (fate = this.#one(fates)): Promise<void> => {
    this.#line.fate = fate;
    this.steps.push(`saves: ${fate}`);
    await press(this.#row.save(this.#form));
    expect(this.#wrong).toBe('');
  };

  #store(store: () => void): void {
    const before = this.stored;
    store();
    const isAsked = !this.#isForeign(before) || this.#replaced.has(before);
    if (before !== this.stored && !isAsked) this.#wrong ||= `nobody was asked about ${before}`;
  }

  #answer(message: string): boolean {
    const isReplaced = this.#isQuiet || this.#roll(4) > 0;
    this.steps.push(`is asked: ${message.replaceAll('\n', ' ')}: ${isReplaced}`);
    const words = this.#row.question ?? this.stored.replace(/^\D+(\d+)@.*/, '$1');
    const isOld = this.#isForeign(this.stored) || Boolean(this.#row.question && this.#isAnew);
    if (!message.includes(words) || !isOld) this.#wrong ||= `asked about something else than ${this.stored}`;
    if (isReplaced) this.#replaced.add(this.stored);
    if (!this.#isQuiet && !this.#roll(3)) void this.#changeElsewhere();
    return isReplaced;
  }

  /** Marks the form as closed after it was saved. If the record has the wrong content then, notes the mistake in
   *  `#wrong`. Always returns true, as `viewService.leave` does for a form that is in front. */
  #close(): boolean {
    const { entered, stored } = this;
    // If the patient has changed nothing, the other device's text stays in the record.
    const isUntouched = entered === this.#first && this.#isForeign(stored);
    if (stored !== entered && !isUntouched) this.#wrong ||= `saved, but the record says ${stored}`;
    if (this.#form instanceof ProfileEditViewModel) {
      const wanted = [...this.#form.allergies.map(({ name }) => name), ...this.#theirs].sort().join();
      const kept = [...(this.#record.allergies ?? [])].sort().join();
      if (kept !== wanted) this.#wrong ||= `saved, but the allergies are ${kept}`;
    }
    this.steps.push('saved');
    this.#isClosed = true;
    return true;
  }

  /** Continues with the same form after a save. Forms stay open if the patient has typed during the save, and panels
   *  with many values stay open as well. */
  #goOn(): void {
    this.steps.push('goes on');
    this.#isClosed = false;
    this.#first = this.entered;
  }

  #isForeign(text: string): boolean {
    const isMine = text.startsWith('mine') && Number.parseInt(text.slice(4), 10) > this.#countBefore;
    return Boolean(text) && text !== this.#first && !isMine;
  }

  #one<Item>(items: readonly Item[]): Item {
    return items[this.#roll(items.length)]!;
  }
}
