import { openStream } from '../http/open-stream';
import type { Feature } from '.';

/** Server-sent events for open pages. Each message is one notification. */
export const events: Feature = (app) => {
  app.get('/sse', ({ patient }, reply) => {
    const send = openStream(reply, () => patient.listeners.delete(send));
    patient.listeners.add(send);
  });
};
