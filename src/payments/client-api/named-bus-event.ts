import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';

/** One event of the page's event bus. All listeners get the same `data` object, and may change it. */
export class NamedBusEvent {
  constructor(readonly eventName: string) {}

  bind(handler: (data: object) => void): void {
    WhiteLabelEventEmitter.Get().bind(this.eventName, handler);
  }

  trigger(data: object): void {
    WhiteLabelEventEmitter.Get().trigger(this.eventName, data);
  }
}
