import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { InstalledProtocol, ProtocolCatalogEntry } from '../../src/doctors';
import { inLanguage, multilingual, type Text } from '../demo/texts';

type Meta = InstalledProtocol['meta'];

/** Definition of a care protocol. Its `termsLink` and `privacyLink` are the names of documents in this service. */
interface Definition extends Omit<ProtocolCatalogEntry, '_id' | 'name' | 'shortDescription'> {
  name: Text;
  shortDescription: Text;
  /** HTML */
  description: Text;
  /** texts of the layout, by the names that the layout uses */
  texts: Record<string, Text>;
  components: NonNullable<Meta['components']>;
  preloads?: string[];
}

export interface DemoProtocol {
  entry: ProtocolCatalogEntry;
  description: string;
  meta: Meta;
}

const LANGUAGES = ['en', 'de', 'bg'] as const;

/** Creates a care protocol from its definition and the files in its folder. */
export function defineProtocol({ components, description, preloads, texts, ...about }: Definition): DemoProtocol {
  const { color, hasProviders, icon, key, privacyLink, termsLink } = about;
  const folder = join(import.meta.dirname, key);
  const files = readdirSync(folder);
  const read = (file: string) => (files.includes(file) ? readFileSync(join(folder, file), 'utf8') : '');
  const name = multilingual(about.name);
  const textsIn = (language: string) =>
    Object.fromEntries(Object.entries(texts).map(([id, value]) => [id, inLanguage(value, language)]));
  return {
    entry: {
      _id: Buffer.from(key.padEnd(12, '.').slice(0, 12)).toString('hex'),
      key,
      name,
      shortDescription: multilingual(about.shortDescription),
      icon,
      color,
      hasProviders,
      termsLink,
      privacyLink,
    },
    description: multilingual(description),
    meta: {
      name,
      key,
      icon,
      canRemove: true,
      layout: read('layout.html'),
      css: read('style.css'),
      preloads,
      locals: Object.fromEntries(
        LANGUAGES.map((language) => [language, `exports.default = ${JSON.stringify(textsIn(language))}`]),
      ),
      components: components.map((component) => ({
        ...component,
        expressions: read(`${component.componentId}.js`),
      })),
    },
  };
}
