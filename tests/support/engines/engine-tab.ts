import { setTimeout as pause } from 'node:timers/promises';
import type { Engine } from './commands';
import { EngineSpot } from './engine-spot';
import type { Named, Places, Spot, Tab } from './tab';
import { takeErrors } from './take-errors';

const mouse = (actions: object[]) => ({ type: 'pointer', id: 'mouse', parameters: { pointerType: 'mouse' }, actions });

/** A window of a browser that Playwright can't drive here. */
export class EngineTab implements Tab {
  readonly #page = new EngineSpot(this);

  constructor(
    private readonly engine: Engine,
    private readonly window: string,
    private readonly baseURL?: string,
    /** what the console of this window and of those that it opened has told */
    readonly errors: string[] = [],
    /** It is only this frame of the page. */
    private readonly frame?: string,
  ) {}

  static async open(engine: Engine, size: { width: number; height: number }, baseURL?: string): Promise<EngineTab> {
    const [window] = await engine.send<string[]>('windows');
    await engine.send('resize', size);
    return new EngineTab(engine, window!, baseURL);
  }

  locator(css: string): Spot {
    return this.#page.locator(css);
  }

  frameLocator(css: string): Places {
    return new EngineTab(this.engine, this.window, this.baseURL, this.errors, css);
  }

  getByRole(role: string, options?: Named): Spot {
    return this.#page.getByRole(role, options);
  }

  getByText(text: string | RegExp, options?: { exact?: boolean }): Spot {
    return this.#page.getByText(text, options);
  }

  async goto(address: string): Promise<void> {
    await this.#choose();
    await this.engine.send('open', { url: new URL(address, this.baseURL).href });
  }

  async goBack(): Promise<void> {
    await this.#choose();
    await this.engine.send('back');
  }

  async reload(): Promise<void> {
    await this.#choose();
    await this.engine.send('reload');
  }

  async press({ x, y }: { x: number; y: number }): Promise<void> {
    // A test presses faster than people: with a key before it, this is never the second half of the press before.
    await this.evaluate(() => void dispatchEvent(new KeyboardEvent('keydown', { key: 'Unidentified' })));
    const { left, top } = await this.#corner();
    const point = { type: 'pointerMove', x: Math.round(left + x), y: Math.round(top + y) };
    const press = [point, { type: 'pointerDown', button: 0 }, { type: 'pointerUp', button: 0 }];
    await this.engine.send('act', { actions: [mouse(press)] });
  }

  /** Puts a text in place of the one that stands where the focus is. */
  async type(text: string): Promise<void> {
    await this.evaluate((typed) => {
      document.execCommand('selectAll');
      document.execCommand(typed ? 'insertText' : 'delete', false, typed);
    }, text);
  }

  async evaluate<Value, Argument>(work: (argument: Argument) => Value, argument?: Argument): Promise<Awaited<Value>> {
    await this.#choose();
    // Outside Playwright functions come with calls of `__name`.
    const script = `const __name = (named) => named, errors = (${takeErrors})();
      return Promise.resolve((${work})(arguments[0])).then((value) => ({ errors, value }));`;
    const answer = { script, args: [argument] };
    const { errors, value } = await this.engine.send<{ errors: string[]; value: Awaited<Value> }>('run', answer);
    this.errors.push(...errors);
    return value;
  }

  /** Ask before the press that opens it. */
  async waitForEvent(_event: 'popup'): Promise<Tab> {
    const before = await this.engine.send<string[]>('windows');
    for (;;) {
      const opened = (await this.engine.send<string[]>('windows')).find((window) => !before.includes(window));
      if (opened) return new EngineTab(this.engine, opened, this.baseURL, this.errors);
      await pause(30);
    }
  }

  async picture(): Promise<Buffer> {
    // WebKit takes it when it next draws, and a page at rest never does: something that nobody sees goes on changing.
    await this.evaluate(() => {
      const frames = [{ outline: '1px solid transparent' }, { outline: '9px solid transparent' }];
      document.documentElement.animate(frames, 10_000);
    });
    return Buffer.from(await this.engine.send<string>('picture'), 'base64');
  }

  /** Where the frame lies. In WebKit a press inside one counts from the page's corner, so it is always the page that is
   *  pressed. */
  async #corner(): Promise<{ left: number; top: number }> {
    if (!this.frame) return { left: 0, top: 0 };
    return new EngineTab(this.engine, this.window).evaluate((css) => {
      const { left, top } = document.querySelector(css)!.getBoundingClientRect();
      return { left, top };
    }, this.frame);
  }

  async #choose(): Promise<void> {
    await this.engine.send('choose', { handle: this.window });
    // WebKit stays in the frame where it was.
    await this.engine.send('enter', { id: null });
    if (!this.frame) return;
    const script = `return [...document.querySelectorAll('iframe')].findIndex((frame) => frame.matches(arguments[0]))`;
    const id = await this.engine.send<number>('run', { script, args: [this.frame] });
    await this.engine.send('enter', { id });
  }
}
