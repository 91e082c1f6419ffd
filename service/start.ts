import { existsSync } from 'node:fs';
import { join } from 'node:path';
import type { FastifyInstance } from 'fastify';
import { builtSite, liveSite } from './http/site';
import { partnerOf } from './partner/partner';
import { createPartnerSite } from './partner/site';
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
  await startOthers(world, { port, host });
  return service;
}

/** Outside systems are sites of their own. The application learns their addresses from its settings and from replies. */
async function startOthers(world: World, { host, port }: Place): Promise<void> {
  // Any free port will do where the usual one is taken.
  const listen = async (create: () => FastifyInstance, wanted: number): Promise<number> => {
    const attempt = async (place: number) => {
      const site = create();
      await site.listen({ port: place, host });
      const address = site.server.address();
      return typeof address === 'object' ? (address?.port ?? 0) : 0;
    };
    return attempt(wanted).catch(() => attempt(0));
  };
  ordersOf(world).port = await listen(() => createProviderSite(world), port + 2000);
  partnerOf(world).port = await listen(() => createPartnerSite(world, port), port + 3000);
}
