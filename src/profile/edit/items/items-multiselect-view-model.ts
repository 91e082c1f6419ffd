import { compareTexts, nomenclature, texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { BACK, ViewModel } from '../../../toolkit';

type Code = string | number;

export interface ItemsOptions {
  /** values chosen so far */
  profileItems?: Code[];
  /** name of the code list in `nomenclature` */
  itemsName: string;
  /** If set, only entries of this type are shown. Otherwise, all entries of the code list are shown. */
  itemsType?: string;
  title?: string;
  /** Called with the chosen values when the screen is left. */
  onUpdate?(values: Code[]): void;
}

interface Item {
  text: string;
  value: Code;
  checked: boolean;
}

interface ListedItem {
  value: Code;
  key?: string;
  text?: string;
  type?: string;
}

/** View model for choosing several entries of a code list. The chosen entries keep the order in which they were
 *  chosen. */
export class ItemsMultiselectViewModel extends ViewModel {
  readonly profileItemsTitle: string;
  readonly allItems: Item[];
  selectedItems: Item[];
  searchText = '';

  constructor(
    private readonly services: Pick<Services, 'navigation'>,
    private readonly options: ItemsOptions,
  ) {
    super();
    const { itemsName, itemsType, profileItems = [], title } = options;
    const list = ((nomenclature as Record<string, unknown>)[itemsName] ?? []) as ListedItem[];
    this.profileItemsTitle = title || texts.select;
    this.allItems = list
      .filter(({ type }) => !itemsType || type === itemsType)
      .map((item) => ({ text: wordsOf(item), value: item.value, checked: profileItems.includes(item.value) }))
      .sort((one, other) => compareTexts(one.text, other.text));
    this.selectedItems = profileItems.flatMap((value) => this.allItems.find((item) => item.value === value) ?? []);
  }

  get items(): Item[] {
    const searched = this.searchText.toLowerCase();
    return this.allItems.filter(({ text }) => text.toLowerCase().includes(searched));
  }

  toggle(item: Item): void {
    item.checked = !item.checked;
    if (item.checked) this.selectedItems.push(item);
    else this.selectedItems = this.selectedItems.filter(({ value }) => value !== item.value);
  }

  onDone(): void {
    this.services.navigation.navigate(BACK);
  }

  onNavigateBack(): void {
    this.options.onUpdate?.(this.selectedItems.map(({ value }) => value));
  }
}

const wordsOf = ({ key = '', text }: ListedItem): string => text || String(texts[key as keyof typeof texts] ?? '');
