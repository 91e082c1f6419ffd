import { existsSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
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
  /** folder of the built pages; without this option, the pages come from their sources */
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

/** Starts a site on the wanted port, or on any free one if that is taken. Resolves with the port. */
export async function listenNear(create: () => FastifyInstance, { host, port }: Place): Promise<number> {
  const attempt = async (wanted: number) => {
    const site = create();
    await site.listen({ port: wanted, host });
    return (site.server.address() as AddressInfo).port;
  };
  return attempt(port).catch(() => attempt(0));
}

/** Starts the stand-ins for outside systems as separate sites. The application learns their addresses from its settings
 *  and from replies. */
async function startOthers(world: World, { host, port }: Place): Promise<void> {
  ordersOf(world).port = await listenNear(() => createProviderSite(world), { host, port: port + 2000 });
  partnerOf(world).port = await listenNear(() => createPartnerSite(world, port), { host, port: port + 3000 });
}
