import type { FormBlock } from './form-block';

/** Returns the props that a field takes from its question: label, description and error message. */
export const aboutQuestion = ({ attributes }: FormBlock, problem: string) => ({
  label: attributes.required ? `${attributes.label} *` : attributes.label,
  description: attributes.description,
  problem,
});

/** Returns the number of typed characters and the allowed number, such as "12 / 200". */
export const countCharacters = ({ attributes }: FormBlock, entry: string): string | undefined =>
  attributes.setMaxCharacters ? `${entry.trim().length} / ${attributes.maxCharacters}` : undefined;
