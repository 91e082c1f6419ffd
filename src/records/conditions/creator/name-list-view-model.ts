import { ViewModel } from '../../../toolkit';

export interface NamedItem {
  name: string;
  isActive: true;
}

interface ListEvents {
  add: object;
  done: object;
}

/** Step of the form for a new condition, in which the patient lists its symptoms or its treatments. */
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
