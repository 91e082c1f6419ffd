import { existsSync } from 'node:fs';
import { join } from 'node:path';
import type { FastifyInstance } from 'fastify';
import { builtSite, liveSite } from './http/site';
import { createService } from './server';
import { World } from './world';

/** What keeps the service from starting and whoever starts it can mend: one line says how. */
export class StartProblem extends Error {}

interface StartOptions {
  port: number;
  host: string;
  /** folder of the built pages; without it they come from their sources */
  dist?: string;
  world?: World;
}

export async function start({ port, host, dist, world = new World() }: StartOptions): Promise<FastifyInstance> {
  if (dist && !existsSync(join(dist, 'home.en.html')))
    throw new StartProblem('The application is not built yet: npm run build');
  const service = await createService(dist ? () => builtSite(dist) : liveSite, world);
  try {
    await service.listen({ port, host });
  } catch (error) {
    await service.close();
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    throw new StartProblem(`Port ${port} is in use. Choose another one with PORT=${port + 1}`);
  }
  return service;
}
