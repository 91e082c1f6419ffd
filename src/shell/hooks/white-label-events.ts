import { Listeners } from '../../toolkit/events';

/** Event records by the name of the event. Clinics' scripts can listen to any name, and can change the record that they
 *  receive. */
type Events = Record<string, object>;

/** Event emitter for clinics' scripts, which can take part in what the application does. */
export class WhiteLabelEventEmitter {
  readonly events = new Listeners<Events>();

  /** Returns the page's only instance, and creates it at the first call. */
  static Get(): WhiteLabelEventEmitter {
    const page = globalThis as { vemoWhiteEventEmitter?: WhiteLabelEventEmitter };
    page.vemoWhiteEventEmitter ??= new WhiteLabelEventEmitter();
    return page.vemoWhiteEventEmitter;
  }

  bind(name: string, handler: (data: object) => void): void {
    this.events.bind(name, handler);
  }

  trigger(name: string, data: object): void {
    this.events.trigger(name, data);
  }
}
