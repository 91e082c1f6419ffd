import type { Feature } from '.';

const KEEP_OPEN = 15_000;

/** The event stream of open pages: each message is one notification. */
export const events: Feature = (app) => {
  app.get('/sse', ({ patient }, reply) => {
    reply.hijack();
    const stream = reply.raw;
    stream.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' });
    stream.write(':\n\n');
    const send = (payload: object) => stream.write(`data: ${JSON.stringify(payload)}\n\n`);
    patient.listeners.add(send);
    const timer = setInterval(() => stream.write(':\n\n'), KEEP_OPEN);
    stream.once('close', () => {
      clearInterval(timer);
      patient.listeners.delete(send);
    });
  });
};
