import { Listeners } from '../../toolkit/events';

/** Type of the data of each event, by the event's name. Clinics' scripts can listen to any event, and can change the
 *  data that they receive. */
type Events = Record<string, object>;

/** Event emitter that notifies clinics' scripts of what the application does, so that they can take part. */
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
