import { config } from '../../config';
import type { RealtimeDatabase } from './realtime-database';

/** Opens the database of the page's configuration, or another one under a name of its own. */
export async function openRealtimeDatabase(
  configuration: object = config.signalingConfig,
  name = 'calls',
): Promise<RealtimeDatabase> {
  const { HostedDatabase } = await import('./hosted-database');
  return new HostedDatabase(configuration, name);
}
