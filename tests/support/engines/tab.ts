export interface Places {
  locator(css: string): Spot;
  getByRole(role: 'button' | 'feed' | 'group' | 'heading' | 'link' | 'textbox', options?: Named): Spot;
  getByText(text: string | RegExp, options?: { exact?: boolean }): Spot;
}

export interface Named {
  name?: string | RegExp;
  exact?: boolean;
}

/** What a journey through all engines may use. Playwright's pages have it too, and much more. */
export interface Tab extends Places {
  goto(address: string): Promise<unknown>;
  goBack(): Promise<unknown>;
  reload(): Promise<unknown>;
  waitForEvent(event: 'popup'): Promise<Tab>;
  /** the page inside a frame, also one of another site */
  frameLocator(css: string): Places;
  evaluate<Value>(work: () => Value): Promise<Awaited<Value>>;
  evaluate<Value, Argument>(work: (argument: Argument) => Value, argument: Argument): Promise<Awaited<Value>>;
}

/** An element, looked for anew each time. What acts on it waits until a user could. */
export interface Spot extends Places {
  first(): Spot;
  last(): Spot;
  filter(options: { hasText: string | RegExp }): Spot;
  click(): Promise<void>;
  fill(text: string): Promise<void>;
  textContent(): Promise<string | null>;
  inputValue(): Promise<string>;
  waitFor(options?: { state?: 'visible' | 'hidden' }): Promise<void>;
}
