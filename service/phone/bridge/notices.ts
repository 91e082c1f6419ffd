import type { Plugins, PushNotice } from '../../../src/platform/native-shell/plugins';

/** name of its event, and what the service sent with it */
type Notice = [event: string, data: object];

const WAITING = 'phone.notices';
const TOKEN = 'phone.token';
const handlers: Record<string, (notice: never) => void> = {};

function tell([event, additionalData]: Notice): void {
  handlers[event]?.({ additionalData } satisfies PushNotice as never);
}

/** The user presses a notification, or an action of it such as "acceptCall". */
export function press(data: object, event = 'notification'): void {
  tell([event, { ...data, foreground: false }]);
}

/** It is pressed while the application is closed, which starts it. */
export function startWith(data: object, event = 'notification'): void {
  const notice: Notice = [event, { ...data, foreground: false, coldstart: true }];
  sessionStorage.setItem(WAITING, JSON.stringify(notice));
  location.replace('index.html');
}

/** What the service sends reaches the phone as long as its page is open. */
function listen(token: string): void {
  new EventSource(`/push/${token}`).onmessage = ({ data }) => tell(['notification', JSON.parse(data)]);
}

function register(): void {
  const token = localStorage.getItem(TOKEN) ?? crypto.randomUUID();
  localStorage.setItem(TOKEN, token);
  listen(token);
  handlers.registration?.({ registrationId: token } as never);
  const waiting = sessionStorage.getItem(WAITING);
  sessionStorage.removeItem(WAITING);
  if (waiting) tell(JSON.parse(waiting));
}

export const pushPlugin: Plugins['PushNotification'] = {
  init() {
    // Its caller first says what it wants to hear.
    setTimeout(register);
    return {
      on(event: string, handler: (notice: never) => void) {
        handlers[event] = handler;
      },
      setApplicationIconBadgeNumber: (done) => done(),
    };
  },
  createChannel: (done) => done(),
};
