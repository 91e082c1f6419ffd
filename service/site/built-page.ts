import type { FastifyInstance } from 'fastify';
import { scriptValue } from './document';

/** Returns a page of the build, after writing `value` into the page's element with this `id`. */
export async function builtPage(app: FastifyInstance, name: string, id: string, value: unknown): Promise<string> {
  const { body } = await app.inject(`/m/${name}.html`);
  return body.replace(new RegExp(`(id="${id}">\\s*)[^<]*`), (_, start: string) => start + scriptValue(value));
}
