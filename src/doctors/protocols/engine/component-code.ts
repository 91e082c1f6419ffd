import { texts } from '../../../localization';
import type { ProtocolComponent } from '../model/installed-protocol';
import { runCode } from './run-code';

export type ProtocolTexts = Record<string, unknown>;

/** A protocol's texts by language. `current` has those in the user's language. */
export interface ProtocolLocals {
  current: ProtocolTexts;
  [language: string]: ProtocolTexts;
}

/** Functions of a component's code, by the names that its actions and bindings use. */
export type Expressions = Record<string, ((...args: unknown[]) => unknown) | undefined>;

type ExpressionsClass = new (...args: unknown[]) => Expressions;

/** Returns a protocol's texts. `codes` has one script for each language; a script that fails is skipped. */
export function localsOf(codes: Record<string, string> = {}): ProtocolLocals {
  const locals: Record<string, ProtocolTexts> = {};
  for (const [language, code] of Object.entries(codes))
    if (/^\w\w$/.test(language))
      try {
        locals[language] = (runCode(code)[0]?.default ?? {}) as ProtocolTexts;
      } catch (error) {
        console.error(error);
      }
  return { ...locals, current: locals[texts._language] ?? locals.en ?? Object.values(locals)[0] ?? {} };
}

export function createExpressions({ componentId, expressions = '' }: ProtocolComponent, args: unknown[]): Expressions {
  const modules = runCode(expressions).map((module) => module.default as ExpressionsClass | undefined);
  const name = componentId.charAt(0).toUpperCase() + componentId.slice(1);
  const isBundle = expressions.startsWith('require=');
  const Found = isBundle ? modules.find((one) => one?.name === name) : modules[0];
  if (!Found)
    throw new Error(
      `Classs with name ${name} not exported as default in the expressions file for component ${componentId}!`,
    );
  return new Found(...args);
}

/** Returns whether a component or questionnaire is meant for users of the current language. */
export const isForLanguage = ({ languages }: { languages?: string[] }): boolean =>
  !languages?.length || languages.includes(texts._language);
