import { createHash } from 'node:crypto';

const hashOf = (script: string) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`;

/** Returns the policy that lets a page run scripts of its own site and of `hosts`, and those inside the page, which are
 *  identified by a hash. With `allowsEval`, the page may also run code that it creates itself. */
export function scriptPolicy(html: string, hosts: string[], allowsEval = false): string {
  const inline = [...html.matchAll(/<script>([\s\S]*?)<\/script>/g)].map(([, script]) => hashOf(script!));
  const sources = ["'self'", ...hosts, ...inline, ...(allowsEval ? ["'unsafe-eval'", 'blob:'] : [])];
  return `script-src ${sources.join(' ')}; object-src 'none'; base-uri 'self'`;
}
