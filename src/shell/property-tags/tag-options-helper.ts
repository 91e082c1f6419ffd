import { compareTexts, getLanguageText, texts } from '../../localization';
import type { PropertyTag, PropertyTagsClient } from './property-tags-client';

interface TagOption {
  text: string;
  value: string | number;
}

interface ListOptions {
  sortAlphabetically?: boolean;
  /** true: leaves out the first option "Not set", whose value is empty */
  skipAddEmptyValue?: boolean;
}

const storedValue = ({ tagValue, id }: PropertyTag) => tagValue || id;
const wordsOf = ({ name = '' }: PropertyTag) => getLanguageText(name);

/** Converts the server's lists of values to options for controls. */
export class TagOptionsHelper {
  constructor(private readonly client: Pick<PropertyTagsClient, 'getTags' | 'getTagsByParentName'>) {}

  async getTagsBindingList(name: string, options?: ListOptions): Promise<TagOption[]> {
    return this.prepareTags(await this.client.getTags(name), options);
  }

  async getCustomTagsBindingList(parentName: string, options?: ListOptions): Promise<TagOption[]> {
    return this.prepareTags(await this.client.getTagsByParentName(parentName), options);
  }

  getPatientGenders(): Promise<TagOption[]> {
    return this.getTagsBindingList('PatientGenderSystemTag');
  }

  getDoctorTitles(): Promise<TagOption[]> {
    return this.getTagsBindingList('SpecialistTitleSystemTag');
  }

  /** Resolves with the words that the user sees for `values`, separated by commas. `values` are what a record contains,
   *  such as the number of a doctor's title. The words come from the list of tags called `name`. */
  async getTagPropertyText(name: string, values: TagOption['value'] | TagOption['value'][], fallback = '') {
    const wanted = [values].flat().filter((value) => value !== undefined && value !== null && value !== '');
    if (!wanted.length) return fallback;
    const tags = await this.client.getTags(name);
    const found = wanted.map((value) => tags.find((tag) => String(storedValue(tag)) === String(value)));
    return found
      .map((tag) => tag && wordsOf(tag))
      .filter(Boolean)
      .join(', ');
  }

  prepareTags(tags: PropertyTag[] = [], { sortAlphabetically, skipAddEmptyValue }: ListOptions = {}): TagOption[] {
    if (!tags.length) return [];
    const options = tags.map((tag): TagOption => ({ text: wordsOf(tag), value: storedValue(tag) }));
    if (sortAlphabetically) options.sort((a, b) => compareTexts(a.text, b.text));
    return skipAddEmptyValue ? options : [{ text: notSet(), value: '' }, ...options];
  }
}

/** Returns the text "Not set". The texts of the sign-in page contain it under another key. */
const notSet = () => texts.notSet || texts.clientNotSet || '';
