import { createHash } from 'node:crypto';

const hashOf = (script: string) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`;

/** Returns a policy that allows only scripts of this site, of `hosts` and inside `html`. With `allowsEval`, the policy
 *  also allows `eval` and scripts from blobs. */
export function scriptPolicy(html: string, hosts: string[], allowsEval = false): string {
  const inline = [...html.matchAll(/<script>([\s\S]*?)<\/script>/g)].map(([, script]) => hashOf(script!));
  const sources = ["'self'", ...hosts, ...inline, ...(allowsEval ? ["'unsafe-eval'", 'blob:'] : [])];
  return `script-src ${sources.join(' ')}; object-src 'none'; base-uri 'self'`;
}
