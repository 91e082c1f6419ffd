/*
 * Turns the blocks that the service sends into the blocks that the page works with. A block's type
 * selects a conversion, its texts are reduced to the page's language, and the converted attributes
 * are laid over those that all blocks share. Groups repeat this for their inner blocks. Conditions
 * don't stay on the blocks: they are collected by block id in an object that the caller passes in.
 */
import { texts } from '../../../localization';
import type { FormCondition } from '../../../shell/forms/form-condition';
import type { LoginFormBlock, LoginFormChoice, LoginFormOptions } from '../login-form';
import type { BlockAttributes, BlockChoice, BlockName, FormBlock } from './form-block';
import { parseFormBlock } from './localize';

/** conditions for showing a block, by the block's id */
export type Conditions = Record<string, FormCondition>;

/**
 * Receives the block with its texts already localized. Attributes returned here override the
 * common ones of the same name.
 */
type Conversion = (
  block: LoginFormBlock<string>,
  options: LoginFormOptions,
) => Partial<BlockAttributes> & { name: BlockName };

/**
 * The class for the kind is added to the block's own: "wide" becomes "wide
 * multiplechoice__options__single". If the block has none, `trim` removes the leading space.
 */
const chooseFrom =
  (kind: 'single' | 'multiple'): Conversion =>
  ({ choices, classnames }) => ({
    name: 'multiple-choice',
    multiple: kind === 'multiple',
    choices: toChoices(choices),
    classnames: `${classnames ?? ''} multiplechoice__options__${kind}`.trim(),
  });

/** conversion for each type of block that the service sends */
const conversions = new Map<string, Conversion>([
  ['form_bot_message', () => ({ name: 'welcome-screen' })],
  [
    'freetext',
    ({ isLong, setMaxCharacters = false, maxCharacters }) => ({
      name: isLong ? 'long-text' : 'short-text',
      setMaxCharacters,
      maxCharacters,
    }),
  ],
  [
    'form_select_date',
    (_block, { dateFormat, dateSeparator }) => ({
      name: 'date',
      format: dateFormat || 'MMDDYYYY',
      separator: dateSeparator || '/',
    }),
  ],
  ['dropdown', ({ choices }) => ({ name: 'dropdown', choices: toChoices(choices) })],
  ['number', ({ setMin = false, min = 0, setMax = false, max }) => ({ name: 'number', setMin, min, setMax, max })],
  ['group', () => ({ name: 'group' })],
  ['statement', ({ buttonText }) => ({ name: 'statement', buttonText: buttonText || texts.continue })],
  ['singlechoice', chooseFrom('single')],
  ['multichoice', chooseFrom('multiple')],
  [
    'redirect',
    ({ redirectUrl, redirectButtonLabel, extraParagraph, iconClass }) => ({
      name: 'redirect',
      redirectUrl,
      redirectButtonLabel,
      extraParagraph,
      iconClass,
    }),
  ],
  [
    'picturechoice',
    ({ choices, multiple = false }) => ({ name: 'picture-choice', multiple, choices: toPictures(choices) }),
  ],
]);

/** Converts a block from the service, and adds its condition to `conditions`. Returns undefined for an unknown type. */
function convertBlock(
  source: LoginFormBlock,
  conditions: Conditions,
  options: LoginFormOptions,
): FormBlock | undefined {
  const convert = conversions.get(source.type);
  // Returning before the condition is noted means that a dropped block leaves no entry in
  // `conditions`.
  if (!convert) return undefined;
  const block = parseFormBlock(source);
  const { name, ...attributes } = convert(block, options);
  // Entries, answers and conditions are found by this id. A missing or empty one is replaced by a
  // random id, which differs at each conversion, so entries kept under it no longer match after
  // the form is converted again.
  const id = block.id || crypto.randomUUID();
  if (block.condition) conditions[id] = block.condition;
  const converted = { name, id, attributes: { ...commonAttributes(block), ...attributes } };
  // `parseFormBlock` localizes only the group's own texts. The inner blocks are localized in their
  // own conversion, and they add their conditions to the same object.
  return name === 'group'
    ? { ...converted, innerBlocks: convertBlocks(block.innerBlocks ?? [], conditions, options) }
    : converted;
}

export const convertBlocks = (
  blocks: LoginFormBlock[],
  conditions: Conditions,
  options: LoginFormOptions,
): FormBlock[] => blocks.flatMap((block) => convertBlock(block, conditions, options) ?? []);

const commonAttributes = (block: LoginFormBlock<string>): BlockAttributes => ({
  required: block.required ?? false,
  description: block.description ?? '',
  label: block.q ?? '',
  classnames: block.classnames ?? '',
  nextBtnLabel: block.nextBtnLabel || false,
  placeholder: block.placeholder || false,
});

const toChoices = (choices: LoginFormChoice<string>[] = []): BlockChoice[] =>
  choices.map((choice) => {
    if (typeof choice !== 'object') return { label: String(choice), value: choice };
    const { id, text = '' } = choice;
    // `??` keeps an id of 0. Without an id, the value is the localized text and so can change with
    // the page's language.
    return { label: text, value: id ?? text };
  });

function toPictures(choices: LoginFormChoice<string>[] = []): BlockChoice[] {
  const urls = choices.map((choice) => String(typeof choice === 'object' ? choice.url : choice));
  // `toChoices` returns one item for each choice in the same order, so `index` finds the matching
  // URL.
  return toChoices(choices).map((choice, index) => ({ ...choice, imageUrl: urls[index] }));
}
