import type { FormCondition } from '../../shell/forms/form-condition';

/** A form that a doctor, a partner or the service asks new patients to fill in. */
export interface LoginFormDefinition {
  id: string;
  type: 'beforeLogin' | 'afterEssentials';
  /** preferred among several of its type */
  isDefault?: boolean;
  /** A new user can't go on without it. */
  isRequired?: boolean;
  blocks?: LoginFormBlock[];
  options?: LoginFormOptions;
}

/** One text, or a text for each language by its code. */
export type LocalizedText = string | Record<string, string>;

export interface LoginFormOptions {
  /** The form says these in its own words: keys are those of the page's texts. */
  messages?: Record<string, LocalizedText>;
  /** order of a date's parts, such as "DDMMYYYY" */
  dateFormat?: string;
  dateSeparator?: string;
}

export type LoginFormChoice<Text = LocalizedText> = Text | number | { id?: string | number; text?: Text; url?: string };

/** A question, or something to read between two. */
export interface LoginFormBlock<Text = LocalizedText> {
  type: string;
  id?: string;
  /** the question */
  q?: Text;
  description?: Text;
  required?: boolean;
  /** further style classes */
  classnames?: string;
  nextBtnLabel?: Text;
  placeholder?: Text;
  /** The block shows only after these answers. */
  condition?: FormCondition;

  isLong?: boolean;
  setMaxCharacters?: boolean;
  maxCharacters?: number;
  choices?: LoginFormChoice<Text>[];
  multiple?: boolean;
  setMin?: boolean;
  min?: number;
  setMax?: boolean;
  max?: number;
  /** of a group */
  innerBlocks?: LoginFormBlock[];
  buttonText?: Text;
  redirectUrl?: Text;
  redirectButtonLabel?: Text;
  extraParagraph?: Text;
  iconClass?: string;
}
