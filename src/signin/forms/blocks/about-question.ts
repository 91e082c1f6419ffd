import type { FormBlock } from './form-block';

/** Returns what a field needs to know of its question. */
export const aboutQuestion = ({ attributes }: FormBlock, problem: string) => ({
  label: attributes.required ? `${attributes.label} *` : attributes.label,
  description: attributes.description,
  problem,
});

/** Returns how much of the allowed length is used, such as "12 / 200". */
export const countCharacters = ({ attributes }: FormBlock, entry: string): string | undefined =>
  attributes.setMaxCharacters ? `${entry.trim().length} / ${attributes.maxCharacters}` : undefined;
