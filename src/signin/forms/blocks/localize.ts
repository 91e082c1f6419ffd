import { texts } from '../../../localization';
import type { LocalizedText, LoginFormBlock, LoginFormChoice, LoginFormOptions } from '../login-form';

const TEXTS = [
  'q',
  'description',
  'nextBtnLabel',
  'placeholder',
  'buttonText',
  'redirectUrl',
  'redirectButtonLabel',
  'extraParagraph',
] as const;

/** Returns `text` in the page's language. If `text` doesn't have that language, returns its first one. */
function localize(text: LocalizedText | null | undefined): string {
  if (typeof text !== 'object') return text ?? '';
  return text?.[texts._language || 'en'] || Object.values(text ?? {})[0] || '';
}

function localizeChoice(choice: LoginFormChoice): LoginFormChoice<string> {
  if (typeof choice !== 'object') return choice;
  const { id, text, url } = choice as Exclude<LoginFormChoice, LocalizedText | number>;
  if (text) return { id, url, text: localize(text) };
  // Without `text`, the choice is either a picture (`url`) or itself a text in several languages.
  return url ? { id, url } : localize(choice as LocalizedText);
}

/** Returns the block with its texts in the page's language. */
export function parseFormBlock(block: LoginFormBlock): LoginFormBlock<string> {
  const own = TEXTS.filter((name) => name in block).map((name) => [name, localize(block[name])]);
  const choices = block.choices?.map(localizeChoice);
  return { ...block, ...Object.fromEntries(own), choices };
}

/** Returns the form's own messages in the page's language. */
export const parseFormOptions = ({ messages }: LoginFormOptions): Record<string, string> =>
  Object.fromEntries(Object.entries(messages ?? {}).map(([key, text]) => [key, localize(text)]));
