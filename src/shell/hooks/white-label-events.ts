import { Listeners } from '../../toolkit/events';

/** An edition's script binds any name and fills the record that it gets. */
type Events = Record<string, object>;

/** Where scripts of editions take part in what the application does. */
export class WhiteLabelEventEmitter {
  readonly events = new Listeners<Events>();

  /** The page has one; whoever needs it first makes it. */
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
