import type { Plugins, PushNotice } from '../../../src/platform/native-shell/plugins';

/** name of the event, and the data that the service sent with it */
type Notice = [event: string, data: object];

const WAITING = 'phone.notices';
const TOKEN = 'phone.token';
const handlers: Record<string, (notice: never) => void> = {};

function tell([event, additionalData]: Notice): void {
  handlers[event]?.({ additionalData } satisfies PushNotice as never);
}

/** Simulates a press on a notification, or on one of its buttons such as "acceptCall". */
export function press(data: object, event = 'notification'): void {
  tell([event, { ...data, foreground: false }]);
}

/** Simulates a press on a notification while the application is closed, which starts the application. */
export function startWith(data: object, event = 'notification'): void {
  const notice: Notice = [event, { ...data, foreground: false, coldstart: true }];
  sessionStorage.setItem(WAITING, JSON.stringify(notice));
  location.replace('index.html');
}

/** Receives notifications from the service as long as the page is open. */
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
    // Delayed, because the caller adds its handlers after this call.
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
