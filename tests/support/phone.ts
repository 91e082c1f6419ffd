import type { Page } from '@playwright/test';

interface Phone {
  /** Calls the listener of a plugin, as if something had happened on the phone. */
  raise(event: string, data: object): void;
}

/** Makes a page of the site run as if inside the phone's application, with the plugins for notifications and links.
 *  Tests in `tests/phone/` use the application's own pages and a complete simulated phone. */
export async function insideThePhone(page: Page, language = 'en-GB'): Promise<void> {
  await page.addInitScript((value) => {
    const globalization = { getPreferredLanguage: (done: (language: object) => void) => done({ value }) };
    Object.defineProperty(navigator, 'globalization', { value: globalization });
    const handlers: Record<string, (data: object) => void> = {};
    const waiting: [event: string, data: object][] = [];
    const phone: Phone = {
      raise(event, data) {
        if (handlers[event]) handlers[event](data);
        else waiting.push([event, data]);
      },
    };
    // Events from before the first listener are delivered now.
    const on = (event: string, handler: (data: object) => void) => {
      handlers[event] = handler;
      for (const [name, data] of waiting) if (name === event) setTimeout(handler, 0, data);
    };
    const connection = {
      on,
      setApplicationIconBadgeNumber() {},
    };
    Object.assign(window, {
      phone,
      cordova: {},
      PushNotification: { init: () => connection, createChannel: (done: () => void) => done() },
      universalLinks: { subscribe: on },
    });
    // The simulated phone is always ready, so every listener is called, however late it is added.
    const listen = document.addEventListener.bind(document);
    document.addEventListener = (type: string, handler: EventListener, options?: object) => {
      if (type === 'deviceready') setTimeout(handler);
      else listen(type, handler, options);
    };
  }, language);
}

export async function raiseOnPhone(page: Page, event: string, data: object): Promise<void> {
  await page.evaluate(([name, record]) => (window as unknown as { phone: Phone }).phone.raise(name, record), [
    event,
    data,
  ] as const);
}
