/** What a form is drawn from: one component for each name. */
export interface FormBlock {
  name: BlockName;
  id: string;
  attributes: BlockAttributes;
  /** of a group */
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
  /** Of the last block the button below the form takes its text. */
  nextBtnLabel: string | false;
  placeholder: string | false;

  setMaxCharacters?: boolean;
  maxCharacters?: number;
  /** order of day, month and year: "DDMMYYYY" */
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

/** What a block holds while somebody fills it in: typed text, or the chosen values. */
export type Entry = string | ChoiceValue[];

/** by the id of the block */
export type Entries = Record<string, Entry>;

/** A block, then those inside it. */
export const withInner = (blocks: FormBlock[]): FormBlock[] =>
  blocks.flatMap((block) => [block, ...withInner(block.innerBlocks ?? [])]);
