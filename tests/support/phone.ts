import type { Page } from '@playwright/test';

interface Phone {
  /** Does what a plugin does when something happens on the phone. */
  raise(event: string, data: object): void;
  badge?: number;
}

/** Puts the page inside the phone's application, with the plugins for notifications and links. */
export async function insideThePhone(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const handlers: Record<string, (data: object) => void> = {};
    const on = (event: string, handler: (data: object) => void) => Object.assign(handlers, { [event]: handler });
    const phone: Phone = { raise: (event, data) => handlers[event]!(data) };
    const connection = {
      on,
      setApplicationIconBadgeNumber: (_done: unknown, _failed: unknown, count: number) => {
        phone.badge = count;
      },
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
  });
}

export async function raiseOnPhone(page: Page, event: string, data: object): Promise<void> {
  await page.evaluate(([name, record]) => (window as unknown as { phone: Phone }).phone.raise(name, record), [
    event,
    data,
  ] as const);
}
