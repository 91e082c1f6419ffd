import { ViewModel } from '../../../toolkit';

export interface NamedItem {
  name: string;
  isActive: true;
}

interface ListEvents {
  add: object;
  done: object;
}

/** A step of a new condition: the symptoms it comes with, or what is taken for it already. */
export class NameListViewModel extends ViewModel<ListEvents> {
  /** The condition is being stored. */
  loading = false;
  items: NamedItem[] = [];

  constructor(readonly kind: 'symptom' | 'treatment') {
    super();
  }

  add(): void {
    this.trigger('add', {});
  }

  removeItem({ name }: NamedItem): void {
    this.items = this.items.filter((item) => item.name !== name);
  }

  onDone(): void {
    this.trigger('done', {});
  }
}
