import type { FastifyReply } from 'fastify';

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

export const escaped = (text: string): string => text.replace(/[&<>"']/g, (character) => ENTITIES[character]!);

/** A value inside a script of a page: it can't end the script. */
export const scriptValue = (value: unknown): string => JSON.stringify(value).replaceAll('<', '\\u003c');

export const sendPage = (reply: FastifyReply, page: string | Buffer) =>
  reply.type('text/html; charset=utf-8').send(page);

interface Document {
  language: string;
  title: string;
  /** markup */
  body: string;
}

/** One of the site's own small pages: plain text, readable on a phone and in the dark. */
export const smallPage = ({ language, title, body }: Document): string => `<!doctype html>
<html lang="${escaped(language)}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escaped(title)}</title>
<style>
  :root { color-scheme: light dark }
  body { font: 1.0625rem/1.6 system-ui, sans-serif; max-width: 38rem; margin: 0 auto; padding: 3rem 1.5rem }
  h1 { font-size: 1.75rem; line-height: 1.25 }
</style>
<h1>${escaped(title)}</h1>
${body}
</html>
`;
