import { fileURLToPath } from 'node:url';
import type { Place } from '../place';
import { listenNear } from '../start';
import type { World } from '../world';
import { createPhoneSite, type PhoneSystem } from './site';

/** Port of each phone. */
export type Phones = Record<PhoneSystem, number>;

const folder = (name: string) => fileURLToPath(new URL(`../../${name}/`, import.meta.url));

/** Starts a simulated iPhone and a simulated Android phone, each on a port of its own. */
export async function startPhones(world: World, { host, port }: Place): Promise<Phones> {
  const turnOn = (system: PhoneSystem, distance: number) =>
    listenNear(
      () =>
        createPhoneSite(world, {
          system,
          servicePort: port,
          bridge: folder('dist-service'),
          pages: folder('dist-phone'),
        }),
      {
        host,
        port: port + distance,
      },
    );
  return { ios: await turnOn('ios', 4000), android: await turnOn('android', 5000) };
}
