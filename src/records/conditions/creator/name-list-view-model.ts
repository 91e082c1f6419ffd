import { ViewModel } from '../../../toolkit';

export interface NamedItem {
  name: string;
  isActive: true;
}

interface ListEvents {
  add: object;
  done: object;
}

/** Step of a new condition: the list of its symptoms, or of its treatments. */
export class NameListViewModel extends ViewModel<ListEvents> {
  /** true while the condition is being saved */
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
