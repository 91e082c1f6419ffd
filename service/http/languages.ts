import type { FastifyReply, FastifyRequest } from 'fastify';
import { shippedConfiguration } from '../../src/config';
import { LANGUAGE_COOKIE } from './visitor';

const ids = shippedConfiguration.supportedLanguages.map(({ id }) => id);

/** The language of the pages for a tag such as "de-AT". */
export const pageLanguage = (tag = ''): string | undefined => ids.find((id) => tag.toLowerCase().split('-')[0] === id);

/** The user's own choice, else the browser's. */
export function languageOf({ visitor, cookies, headers }: FastifyRequest): string {
  const tags = (headers['accept-language'] ?? '').split(',').map((entry) => entry.trim().split(';')[0]);
  return [visitor?.language, cookies[LANGUAGE_COOKIE], ...tags].map(pageLanguage).find(Boolean) ?? 'en';
}

/** Pages come in this language from now on, also before a sign-in. */
export function rememberLanguage(reply: FastifyReply, language: string): void {
  reply.setCookie(LANGUAGE_COOKIE, language, { path: '/', sameSite: 'lax', maxAge: 31_536_000 });
}
