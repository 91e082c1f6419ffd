import type { FormBlock } from './form-block';

/** What a field is told about its question. */
export const aboutQuestion = ({ attributes }: FormBlock, problem: string) => ({
  label: attributes.required ? `${attributes.label} *` : attributes.label,
  description: attributes.description,
  problem,
});

/** How much of the allowed text is written. */
export const countCharacters = ({ attributes }: FormBlock, entry: string): string | undefined =>
  attributes.setMaxCharacters ? `${entry.trim().length} / ${attributes.maxCharacters}` : undefined;
