export { openRealtimeDatabase } from './open-realtime-database';
export type { RealtimeDatabase } from './realtime-database';
