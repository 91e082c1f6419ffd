import { config } from '../../config';
import type { RealtimeDatabase } from './realtime-database';

/** Opens the realtime database that is set in the page's configuration. For another database, pass its configuration
 *  and a `name` of its own. */
export async function openRealtimeDatabase(
  configuration: object = config.signalingConfig,
  name = 'calls',
): Promise<RealtimeDatabase> {
  const { HostedDatabase } = await import('./hosted-database');
  return new HostedDatabase(configuration, name);
}
