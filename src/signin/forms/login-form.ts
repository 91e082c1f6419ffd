import type { FormCondition } from '../../shell/forms/form-condition';

/** A form that a doctor, a partner or the service asks new patients to fill in. */
export interface LoginFormDefinition {
  id: string;
  type: 'beforeLogin' | 'afterEssentials';
  /** true if this form is preferred when there are several of its type */
  isDefault?: boolean;
  /** true if a new user can't skip the form */
  isRequired?: boolean;
  blocks?: LoginFormBlock[];
  options?: LoginFormOptions;
}

/** Text, or texts by the code of their language. */
export type LocalizedText = string | Record<string, string>;

export interface LoginFormOptions {
  /** messages of this form, by the keys of the default texts that they replace */
  messages?: Record<string, LocalizedText>;
  /** order of the parts of a date, such as "DDMMYYYY" */
  dateFormat?: string;
  dateSeparator?: string;
}

export type LoginFormChoice<Text = LocalizedText> = Text | number | { id?: string | number; text?: Text; url?: string };

/** Question, or a text between two questions. */
export interface LoginFormBlock<Text = LocalizedText> {
  type: string;
  id?: string;
  /** text of the question */
  q?: Text;
  description?: Text;
  required?: boolean;
  /** further CSS classes */
  classnames?: string;
  nextBtnLabel?: Text;
  placeholder?: Text;
  /** condition on the answers to questions above; the block is visible only if the condition is met */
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
  /** blocks inside a group */
  innerBlocks?: LoginFormBlock[];
  buttonText?: Text;
  redirectUrl?: Text;
  redirectButtonLabel?: Text;
  extraParagraph?: Text;
  iconClass?: string;
}
