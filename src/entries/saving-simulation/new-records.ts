/*
 * Fills in three new forms of one random kind, saves them in mixed order over a bad connection,
 * and checks that each has led to a record of its own. After 12 random steps, `live` saves the
 * unfinished forms with a good connection. It collects the error messages on the way, because they
 * decide which extra records are acceptable at the end.
 */
import { expect, vi } from 'vitest';
import { dice } from '../../records/reminders/simulation/dice';
import { type Fate, fates, PlayedLine, press } from './played-line';
import { kinds, openPage } from './played-page';
import { PlayedService } from './played-service';

const STEPS = 12;
const WORDS = ['Yes', 'No', 'Since Monday'];
/** Time in milliseconds that the patient needs to read an error message before pressing again. */
const READING = 5000;

/** Simulates several new records of one kind, each with a form of its own. */
export class NewRecords {
  readonly steps: string[] = [];
  readonly #roll: (sides: number) => number;
  readonly #kind: (typeof kinds)[number];
  readonly #line: PlayedLine;
  readonly #service: PlayedService;

  constructor(seed: number) {
    // Must come first, because `#one` rolls these dice.
    this.#roll = dice(seed);
    this.#kind = this.#one(kinds);
    this.#line = new PlayedLine(this.#roll);
    this.#service = new PlayedService(this.#line);
  }

  async live(): Promise<void> {
    const kind = this.#kind;
    this.steps.push(kind.name);
    const page = openPage(this.#service, async (error) => void this.steps.push(`reads: ${error}`));
    vi.stubGlobal('XMLHttpRequest', this.#service.formRequest);
    const { activeProfileService, conditionRecords, treatmentRecords } = page.services;
    const people = ['sofie', 'martha'];
    for (const person of people) {
      activeProfileService.setId(person);
      await Promise.all([conditionRecords.active.refresh(), treatmentRecords.active.refresh()]);
    }
    const forms = [0, 1, 2].map((number) => {
      activeProfileService.setId(this.#one(people));
      return { number, text: kind.texts?.[number] ?? this.#one(WORDS), press: kind.begin(page, number), isDone: false };
    });
    const told = new Set<string>();
    const save = async (form: (typeof forms)[number], fate: Fate) => {
      this.#line.fate = fate;
      this.steps.push(`${form.number} saves ${form.text}: ${fate}`);
      await press(form.press(form.text)).then(
        (said) => {
          form.isDone = true;
          // Some kinds store more than the typed text and return all of it, as `playedCase` does
          // with the urgency. The check then looks for the returned text.
          if (typeof said === 'string') form.text = said;
        },
        (error) => {
          this.steps.push(`reads: ${error}`);
          told.add(String(error));
        },
      );
      await vi.advanceTimersByTimeAsync(READING);
    };
    for (let step = 0; step < STEPS; step++) {
      const form = this.#one(forms);
      if (form.isDone) continue;
      // The patient may look at another person now than when the form was opened.
      activeProfileService.setId(this.#one(people));
      // In about one of three steps, the patient changes the text before saving, for example to
      // "No, 2" in the last form.
      if (!kind.texts && !this.#roll(3)) form.text = `${this.#one(WORDS)}, ${form.number}`;
      await save(form, this.#one(fates));
    }
    for (const form of forms) for (let tries = 0; !form.isDone && tries < 3; tries++) await save(form, 'stored');
    await vi.advanceTimersByTimeAsync(30_000);
    const left = kind.stored(this.#service);
    for (const { text } of forms) {
      expect(left).toContain(text);
      // Removes a single match, so two forms with the same text need two records.
      left.splice(left.indexOf(text), 1);
    }
    // A record that belongs to no form's final text is accepted only if an error message has
    // quoted its text.
    const isTold = (text: string) => [...told].some((words) => words.includes(`"${text}"`));
    expect(left.filter((text) => !isTold(text))).toEqual([]);
  }

  #one<Item>(items: readonly Item[]): Item {
    return items[this.#roll(items.length)]!;
  }
}
