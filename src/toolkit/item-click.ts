import { CancellableEvent } from './cancellable-event';

/** A press on an item of a list. Preventing its default also prevents that of the press. */
export class ItemClick<Item> extends CancellableEvent {
  constructor(
    readonly dataItem: Item,
    /** the element of the item */
    readonly item: Element,
    readonly target: EventTarget | null,
  ) {
    super();
  }
}

/** Raises the click of an item for a press on its element or on a control inside. */
export function raiseItemClick<Item>(
  event: Event,
  dataItem: Item,
  raise: (click: ItemClick<Item>) => void,
  element = event.currentTarget as Element,
): void {
  if (event.defaultPrevented) return;
  const click = new ItemClick(dataItem, element, event.target);
  raise(click);
  if (click.defaultPrevented) event.preventDefault();
}
