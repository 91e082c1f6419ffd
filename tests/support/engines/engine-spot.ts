/*
 * Describes an element by a list of steps and searches for it anew whenever something is asked of
 * it. Narrowing a spot only copies the list with one more step, without touching the page. Actions
 * and questions run `find` there repeatedly until its result suits them, and presses and typing
 * then go through the tab.
 */
import { setTimeout as pause } from 'node:timers/promises';
import type { EngineTab } from './engine-tab';
import { type Found, find, type Step, type Wanted } from './find';
import type { Named, Spot } from './tab';

const PATIENCE = 15_000;

/**
 * Splits a pattern into source and flags, from which `find` builds it again in the page.
 */
const wanted = (text: string | RegExp, isExact?: boolean): Wanted =>
  text instanceof RegExp ? { text: text.source, flags: text.flags } : { text, isExact };

export class EngineSpot implements Spot {
  constructor(
    private readonly tab: EngineTab,
    private readonly steps: Step[] = [],
  ) {}

  locator(css: string): Spot {
    return this.#go({ css });
  }

  getByRole(role: string, { name, exact }: Named = {}): Spot {
    return this.#go({ role, ...(name && { name: wanted(name, exact) }) });
  }

  getByText(text: string | RegExp, { exact }: { exact?: boolean } = {}): Spot {
    return this.#go({ text: wanted(text, exact) });
  }

  first(): Spot {
    return this.#go({ index: 0 });
  }

  last(): Spot {
    return this.#go({ index: -1 });
  }

  filter({ hasText }: { hasText: string | RegExp }): Spot {
    return this.#go({ hasText: wanted(hasText) });
  }

  async click(): Promise<void> {
    const { point } = await this.#until(({ point }) => point !== undefined);
    await this.tab.press(point!);
  }

  async fill(text: string): Promise<void> {
    // The press must come first, because `type` replaces the text of whichever field has the
    // focus.
    await this.click();
    await this.tab.type(text);
  }

  async textContent(): Promise<string | null> {
    return (await this.#until(({ count }) => count === 1)).text!;
  }

  async inputValue(): Promise<string> {
    return (await this.#until(({ value }) => value !== undefined)).value!;
  }

  async waitFor({ state = 'visible' }: { state?: 'visible' | 'hidden' } = {}): Promise<void> {
    // A missing element counts as hidden, because `find` then leaves `isVisible` out.
    await this.#until(({ isVisible = false }) => isVisible === (state === 'visible'));
  }

  #go(step: Step): Spot {
    return new EngineSpot(this.tab, [...this.steps, step]);
  }

  async #until(isReady: (found: Found) => boolean | undefined): Promise<Found> {
    const end = Date.now() + PATIENCE;
    let last: unknown;
    while (Date.now() < end) {
      try {
        const found = await this.tab.evaluate(find, this.steps);
        // Thrown inside the `try`, so several matches lead to another search and fail only when
        // the time is up.
        if (found.count > 1) throw new Error(`${found.count} elements instead of one`);
        if (isReady(found)) return found;
        last = JSON.stringify(found);
      } catch (error) {
        // The page may have changed during the search, so the search is repeated.
        last = error;
      }
      await pause(30);
    }
    throw new Error(`Waited in vain for ${JSON.stringify(this.steps)}: ${last}`);
  }
}
