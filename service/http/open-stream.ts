import type { FastifyReply } from 'fastify';

const KEEP_OPEN = 15_000;

/** Replies with an event stream and returns a function that sends a record through it. */
export function openStream(reply: FastifyReply, onClose: () => void): (record: object) => void {
  reply.hijack();
  const stream = reply.raw;
  stream.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' });
  stream.write(':\n\n');
  const timer = setInterval(() => stream.write(':\n\n'), KEEP_OPEN);
  stream.once('close', () => {
    clearInterval(timer);
    onClose();
  });
  return (record) => void stream.write(`data: ${JSON.stringify(record)}\n\n`);
}
