import type { FastifyReply, FastifyRequest } from 'fastify';
import { shippedConfiguration } from '../../src/config';
import { LANGUAGE_COOKIE } from './visitor';

const ids = shippedConfiguration.supportedLanguages.map(({ id }) => id);

/** Returns the page language for a tag such as "de-AT", or `undefined`. */
export const pageLanguage = (tag = ''): string | undefined => ids.find((id) => tag.toLowerCase().split('-')[0] === id);

/** Returns the language that the user has chosen, or else the browser's. */
export function languageOf({ visitor, cookies, headers }: FastifyRequest): string {
  const tags = (headers['accept-language'] ?? '').split(',').map((entry) => entry.trim().split(';')[0]);
  return [visitor?.language, cookies[LANGUAGE_COOKIE], ...tags].map(pageLanguage).find(Boolean) ?? 'en';
}

/** Stores the language in a cookie, so that pages use it before the sign-in as well. */
export function rememberLanguage(reply: FastifyReply, language: string): void {
  reply.setCookie(LANGUAGE_COOKIE, language, { path: '/', sameSite: 'lax', maxAge: 31_536_000 });
}
