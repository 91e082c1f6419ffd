export interface Places {
  locator(css: string): Spot;
  getByRole(role: 'button' | 'feed' | 'group' | 'heading' | 'link' | 'textbox', options?: Named): Spot;
  getByText(text: string | RegExp, options?: { exact?: boolean }): Spot;
}

export interface Named {
  name?: string | RegExp;
  exact?: boolean;
}

/** Functions that tests for all engines can use. Playwright's pages have them as well, and many more. */
export interface Tab extends Places {
  goto(address: string): Promise<unknown>;
  goBack(): Promise<unknown>;
  reload(): Promise<unknown>;
  waitForEvent(event: 'popup'): Promise<Tab>;
  /** returns the page inside a frame, even if it is from another site */
  frameLocator(css: string): Places;
  evaluate<Value>(work: () => Value): Promise<Awaited<Value>>;
  evaluate<Value, Argument>(work: (argument: Argument) => Value, argument: Argument): Promise<Awaited<Value>>;
}

/** Element that is searched again for each use. Actions wait until a user could do them. */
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
