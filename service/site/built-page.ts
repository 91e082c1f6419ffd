import type { FastifyInstance } from 'fastify';
import { scriptValue } from './document';

/** A page of the build, with a value written into the place that it keeps for the site. */
export async function builtPage(app: FastifyInstance, name: string, id: string, value: unknown): Promise<string> {
  const { body } = await app.inject(`/m/${name}.html`);
  return body.replace(new RegExp(`(id="${id}">\\s*)[^<]*`), (_, start: string) => start + scriptValue(value));
}
