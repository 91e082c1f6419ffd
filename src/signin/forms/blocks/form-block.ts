/** Block of a form. `name` decides which component renders it. */
export interface FormBlock {
  name: BlockName;
  id: string;
  attributes: BlockAttributes;
  /** blocks inside a group */
  innerBlocks?: FormBlock[];
}

export type BlockName =
  | 'welcome-screen'
  | 'short-text'
  | 'long-text'
  | 'date'
  | 'dropdown'
  | 'number'
  | 'group'
  | 'statement'
  | 'multiple-choice'
  | 'picture-choice'
  | 'redirect';

export type ChoiceValue = string | number;

export interface BlockChoice {
  label: string;
  value: ChoiceValue;
  imageUrl?: string;
}

export interface BlockAttributes {
  label: string;
  description: string;
  required: boolean;
  classnames: string;
  /** label of the button below the form, if this is the last visible block */
  nextBtnLabel: string | false;
  placeholder: string | false;

  setMaxCharacters?: boolean;
  maxCharacters?: number;
  /** order of day, month and year, such as "DDMMYYYY" */
  format?: string;
  separator?: string;
  choices?: BlockChoice[];
  multiple?: boolean;
  setMin?: boolean;
  min?: number;
  setMax?: boolean;
  max?: number;
  buttonText?: string;
  redirectUrl?: string;
  redirectButtonLabel?: string;
  extraParagraph?: string;
  iconClass?: string;
}

/** Content of a field while the form is being filled in: typed text, or the chosen values. */
export type Entry = string | ChoiceValue[];

/** entries by the id of their block */
export type Entries = Record<string, Entry>;

/** Returns all blocks in one list, each followed by the blocks inside it. */
export const withInner = (blocks: FormBlock[]): FormBlock[] =>
  blocks.flatMap((block) => [block, ...withInner(block.innerBlocks ?? [])]);
