import type { Page } from '@playwright/test';

interface Phone {
  /** Does what a plugin does when something happens on the phone. */
  raise(event: string, data: object): void;
}

/** Makes the site's page believe that it is inside the phone's application, with the plugins for notifications and links.
 *  Tests in `tests/phone/` have the application's own pages, and a whole phone around them. */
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
    // What happened before anybody listened is told then.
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
    // The bridge tells everybody who asks, however late.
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
