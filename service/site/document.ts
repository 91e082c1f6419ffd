import type { FastifyReply } from 'fastify';

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

export const escaped = (text: string): string => text.replace(/[&<>"']/g, (character) => ENTITIES[character]!);

/** Returns a value as JSON for a script in a page. "<" is escaped, so that the value can't end the script. */
export const scriptValue = (value: unknown): string => JSON.stringify(value).replaceAll('<', '\\u003c');

export const sendPage = (reply: FastifyReply, page: string | Buffer) =>
  reply.type('text/html; charset=utf-8').send(page);

interface Document {
  language: string;
  title: string;
  /** HTML */
  body: string;
}

/** Returns a small page of the service's own site, which is also readable on a phone and in dark mode. */
export const smallPage = ({ language, title, body }: Document): string => `<!doctype html>
<html lang="${escaped(language)}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escaped(title)}</title>
<link rel="icon" href="data:,">
<style>
  :root { color-scheme: light dark; --link: #0a6bda; --soft: #f2f2f7 }
  @media (prefers-color-scheme: dark) { :root { --link: #6cb1ff; --soft: #26262a } }
  body { font: 1.0625rem/1.55 -apple-system, system-ui, sans-serif; max-width: 36rem; margin: 0 auto; padding: 2.5rem 1.25rem }
  h1 { margin: 0 0 1rem; font-size: 1.75rem; line-height: 1.2; letter-spacing: -.015em; hyphens: auto; overflow-wrap: break-word }
  h2 { margin: 1.5rem 0 .25rem; font-size: 1.125rem; line-height: 1.3 }
  h2 + p { margin-top: 0 }
  a { color: var(--link) }
  :focus-visible { outline: 2px solid var(--link); outline-offset: 2px }
  .rows { margin: 0; padding: 0; border-radius: 14px; background: var(--soft); list-style: none }
  .rows li + li { border-top: 1px solid #8884; margin-left: 1rem }
  .rows a { display: block; padding: .7rem 1rem; text-decoration: none }
  .rows li + li a { margin-left: -1rem }
</style>
<main>
<h1>${escaped(title)}</h1>
${body}
</main>
</html>
`;
