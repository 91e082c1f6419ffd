import { existsSync } from 'node:fs';
import { join } from 'node:path';
import type { FastifyInstance } from 'fastify';
import { builtSite, liveSite } from './http/site';
import { ordersOf } from './payments/orders';
import { createProviderSite } from './payments/provider-site';
import { type Place, problemOf, StartProblem } from './place';
import { createService } from './server';
import { World } from './world';

interface StartOptions extends Place {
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
    throw problemOf(error as Error, { port, host });
  }
  await startProviders(world, { port, host });
  return service;
}

/** The payment providers are a site of their own. The application learns its address with each payment. */
async function startProviders(world: World, { host, port }: Place): Promise<void> {
  const listen = async (wanted: number) => {
    const site = createProviderSite(world);
    await site.listen({ port: wanted, host });
    const address = site.server.address();
    ordersOf(world).port = typeof address === 'object' ? (address?.port ?? 0) : 0;
    return site;
  };
  // Any free port will do where this one is taken.
  await listen(port + 2000).catch(() => listen(0));
}
