import { createHash } from 'node:crypto';

const hashOf = (script: string) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`;

/** Which scripts a page may run: those of its own site, of the named hosts, and the ones written into it, each known by
 *  its hash. A page that evaluates code may also run scripts that it has made itself. Everything else may come from
 *  anywhere. */
export function scriptPolicy(html: string, hosts: string[], allowsEval = false): string {
  const inline = [...html.matchAll(/<script>([\s\S]*?)<\/script>/g)].map(([, script]) => hashOf(script!));
  const sources = ["'self'", ...hosts, ...inline, ...(allowsEval ? ["'unsafe-eval'", 'blob:'] : [])];
  return `script-src ${sources.join(' ')}; object-src 'none'; base-uri 'self'`;
}
