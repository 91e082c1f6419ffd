import type { FastifyInstance } from 'fastify';
import { scriptValue } from './document';

/** Returns a page of the build, with a value written into the element that the build has left for it. */
export async function builtPage(app: FastifyInstance, name: string, id: string, value: unknown): Promise<string> {
  const { body } = await app.inject(`/m/${name}.html`);
  return body.replace(new RegExp(`(id="${id}">\\s*)[^<]*`), (_, start: string) => start + scriptValue(value));
}
