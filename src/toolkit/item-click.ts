import { CancellableEvent } from './cancellable-event';

/** Click on an item of a list. `preventDefault` also prevents the default action of the browser's click event. */
export class ItemClick<Item> extends CancellableEvent {
  constructor(
    readonly dataItem: Item,
    /** element that shows the item */
    readonly item: Element,
    readonly target: EventTarget | null,
  ) {
    super();
  }
}

/** Calls `raise` for a click on the item's element or on a control inside, unless the control has handled it. */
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
