import { type AnsweredQuestion, isConditionMet } from '../../../shell/forms/form-condition';
import type { Conditions } from './convert-block';
import type { Entries, FormBlock } from './form-block';
import { readDay } from './read-day';
import { readEntry } from './read-entry';

/** Returns the blocks of a form that are visible with the answers in `entries`. Whether a block is visible can depend
 *  only on answers to questions above it. */
export function visibleBlocks(blocks: FormBlock[], conditions: Conditions, entries: Entries): FormBlock[] {
  const answered: AnsweredQuestion[] = [];
  let isOver = false;
  const show = (block: FormBlock): FormBlock[] => {
    const condition = conditions[block.id];
    if (isOver || (condition && !isConditionMet(condition, answered))) return [];
    answered.push(describeAnswer(block, entries));
    // A redirect block tells people to get help elsewhere, for example in a hospital or on another website. They don't
    // go on with this form, so the blocks after it are hidden.
    isOver = block.name === 'redirect';
    return [block.innerBlocks ? { ...block, innerBlocks: block.innerBlocks.flatMap(show) } : block];
  };
  return blocks.flatMap(show);
}

/** Returns the answer to a question in the format that `isConditionMet` needs. */
function describeAnswer(block: FormBlock, entries: Entries): AnsweredQuestion {
  const { id, name, attributes } = block;
  const { value } = readEntry(block, entries[id]);
  if (value === undefined) return { id };
  if (name === 'date')
    return { id, type: 'form_select_date', answerData: { date: readDay(String(value), attributes)?.toISOString() } };
  const values = [value].flat().map(String);
  return attributes.multiple ? { id, type: 'multichoice', answerData: values } : { id, a: values[0] };
}
