import { isForLanguage, type ProtocolTexts } from '../engine/component-code';
import type { ComponentMeta, ProtocolFormDefinition } from '../model/installed-protocol';

/** Returns the form with this id in the user's language, or else the first form. */
export const chooseForm = ({ forms = [] }: ComponentMeta, id: unknown): ProtocolFormDefinition | undefined =>
  forms.find((form) => form.id === id && isForLanguage(form)) ?? forms[0];

const PLACE = /\{([^{}\s]+)\}/g;

/** Returns a copy of a definition with its placeholders replaced: "{pain.question}" becomes the protocol's text of that
 *  name. */
export function withTexts<Part>(part: Part, texts: ProtocolTexts): Part {
  const textAt = (_place: string, path: string) => {
    const found = path.split('.').reduce<unknown>((value, key) => (value as ProtocolTexts | undefined)?.[key], texts);
    return String(found ?? '');
  };
  const fill = (value: unknown): unknown => {
    if (typeof value === 'string') return value.replace(PLACE, textAt);
    if (Array.isArray(value)) return value.map(fill);
    if (typeof value !== 'object' || value === null) return value;
    return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, fill(inner)]));
  };
  return fill(part) as Part;
}
