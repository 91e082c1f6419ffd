import { setTimeout as pause } from 'node:timers/promises';
import type { Engine } from './commands';
import { EngineSpot } from './engine-spot';
import type { Named, Places, Spot, Tab } from './tab';
import { takeErrors } from './take-errors';

const mouse = (actions: object[]) => ({ type: 'pointer', id: 'mouse', parameters: { pointerType: 'mouse' }, actions });

/** Adapter for a browser window that Playwright can't control here. It has those functions of Playwright's pages that
 *  the tests use. */
export class EngineTab implements Tab {
  readonly #page = new EngineSpot(this);

  constructor(
    private readonly engine: Engine,
    private readonly window: string,
    private readonly baseURL?: string,
    /** errors on the console of this window and of the windows that it has opened */
    readonly errors: string[] = [],
    /** selector of a frame, if this stands for the page inside it */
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
    // Simulates a key press first. A test presses faster than people, and the application would ignore this press as
    // the second half of a double one.
    await this.evaluate(() => void dispatchEvent(new KeyboardEvent('keydown', { key: 'Unidentified' })));
    const { left, top } = await this.#corner();
    const point = { type: 'pointerMove', x: Math.round(left + x), y: Math.round(top + y) };
    const press = [point, { type: 'pointerDown', button: 0 }, { type: 'pointerUp', button: 0 }];
    await this.engine.send('act', { actions: [mouse(press)] });
  }

  /** Replaces the text in the field that has the focus. */
  async type(text: string): Promise<void> {
    await this.evaluate((typed) => {
      document.execCommand('selectAll');
      document.execCommand(typed ? 'insertText' : 'delete', false, typed);
    }, text);
  }

  async evaluate<Value, Argument>(work: (argument: Argument) => Value, argument?: Argument): Promise<Awaited<Value>> {
    await this.#choose();
    // Defines `__name`, because functions that were compiled for the tests contain calls of it.
    const script = `const __name = (named) => named, errors = (${takeErrors})();
      return Promise.resolve((${work})(arguments[0])).then((value) => ({ errors, value }));`;
    const answer = { script, args: [argument] };
    const { errors, value } = await this.engine.send<{ errors: string[]; value: Awaited<Value> }>('run', answer);
    this.errors.push(...errors);
    return value;
  }

  /** Resolves with the next window that opens. Must be called before the press that opens it. */
  async waitForEvent(_event: 'popup'): Promise<Tab> {
    const before = await this.engine.send<string[]>('windows');
    for (;;) {
      const opened = (await this.engine.send<string[]>('windows')).find((window) => !before.includes(window));
      if (opened) return new EngineTab(this.engine, opened, this.baseURL, this.errors);
      await pause(30);
    }
  }

  async picture(): Promise<Buffer> {
    // WebKit takes the picture when it draws the next frame, which never happens on an idle page. So an invisible
    // animation runs meanwhile.
    await this.evaluate(() => {
      const frames = [{ outline: '1px solid transparent' }, { outline: '9px solid transparent' }];
      document.documentElement.animate(frames, 10_000);
    });
    return Buffer.from(await this.engine.send<string>('picture'), 'base64');
  }

  /** Resolves with the position of the frame. Presses are always made on the whole page, because WebKit measures them
   *  from the page's corner even inside a frame. */
  async #corner(): Promise<{ left: number; top: number }> {
    if (!this.frame) return { left: 0, top: 0 };
    return new EngineTab(this.engine, this.window).evaluate((css) => {
      const { left, top } = document.querySelector(css)!.getBoundingClientRect();
      return { left, top };
    }, this.frame);
  }

  async #choose(): Promise<void> {
    await this.engine.send('choose', { handle: this.window });
    // Returns to the whole page first, because WebKit stays in the last frame.
    await this.engine.send('enter', { id: null });
    if (!this.frame) return;
    const script = `return [...document.querySelectorAll('iframe')].findIndex((frame) => frame.matches(arguments[0]))`;
    const id = await this.engine.send<number>('run', { script, args: [this.frame] });
    await this.engine.send('enter', { id });
  }
}
